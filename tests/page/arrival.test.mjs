// Usage: node arrival.test.mjs ADDRESS [WORD]: files of the page are lost on their way, stand still there, or something else
// comes in their place. The player gets in all the same.
import assert from 'node:assert/strict';
import http from 'node:http';
import {Phone} from './Phone.mjs';

const [, , address, word = ''] = process.argv;
const lose = (answer, whole) => {
  answer.writeHead(whole.status, whole.headers);
  answer.write(whole.body.subarray(0, whole.body.length / 2), () => answer.destroy());
};
const stall = (answer, whole) => {
  answer.writeHead(whole.status, whole.headers);
  answer.write(whole.body.subarray(0, whole.body.length / 2));
};
const other = status => answer => {
  answer.writeHead(status, {'Content-Type': 'text/html', 'Cache-Control': 'public, max-age=31536000, immutable'});
  answer.end('<!doctype html>Please come back later.');
};

// Opens the page where the first answers for a file are these; the key is the beginning of its name, or `parts` for all
// requests for a part of one.
async function open(mishaps, query = '') {
  const asked = [];
  const way = http.createServer(async ({url, headers}, answer) => {
    const name = url.slice(1);
    asked.push(name);
    const {host, ...rest} = headers, {port} = new URL(address);
    http.get({port, path: url, headers: rest}, async response => {
      const pieces = [];
      for await (const piece of response) pieces.push(piece);
      const whole = {status: response.statusCode, headers: response.headers, body: Buffer.concat(pieces)};
      const mishap = headers.range && mishaps.parts?.shift() ||
        Object.entries(mishaps).find(([begin]) => name.startsWith(begin))?.[1].shift();
      if (mishap) return mishap(answer, whole);
      answer.writeHead(whole.status, whole.headers);
      answer.end(whole.body);
    }).on('error', () => answer.destroy());
  });
  await new Promise(done => way.listen(0, '127.0.0.1', done));
  const phone = await Phone.open(`http://127.0.0.1:${way.address().port}/${query}`, {size: [568, 320]});
  return {phone, asked: begin => asked.filter(name => name.startsWith(begin)).length, close: () => phone.context.close()};
}
// The page may begin again meanwhile.
const getsIn = phone =>
  phone.until(async () => (await phone.see().catch(() => null))?.scene == 'TutorialGameScene', 90, 'the first battle');

const tests = {
  async 'each file is lost once'() {
    const files = ['page', 'phone', 'Saves', 'Files', 'brakmoor', 'game', 'splash', 'first', 'volcano'];
    const {phone, close} = await open({...Object.fromEntries(files.map(name => [name + '.', [lose, lose]]))});
    await getsIn(phone);
    assert.equal(await phone.run(() => getComputedStyle(document.body).margin), '0px');
    await close();
  },
  async 'what sees to the others is lost itself'() {
    const {phone, close} = await open({'Notices.': [lose]});
    await getsIn(phone);
    await close();
  },
  async 'a line goes silent in the middle of a file, or before the page is read'() {
    const all = [await open({'brakmoor.': [stall, stall], 'first.': [stall]}), await open({'Saves.': [stall]})];
    for (const {phone, close} of all) {
      await getsIn(phone);
      await close();
    }
  },
  async 'a network refuses requests for parts of files'() {
    const parts = Array(1000).fill([other(403), answer => answer.destroy()]).flat();
    const {phone, close} = await open({parts, 'brakmoor.': [lose, lose]}, '?scene=GameScene');
    await phone.until(() => phone.clock().catch(() => 0), 60, 'the battle');
    assert.ok(parts.length < 2000, 'a part was asked for');
    await close();
  },
  // The browser sees that itself, or has a network that leads nowhere.
  async 'the network is gone for a moment'() {
    for (const isSeen of [true, false]) {
      let isGone = false;
      const {phone, close} = await open({'': {shift: () => isGone && (answer => answer.destroy())}}, '?scene=Menu');
      const line = isThere => phone.tools.send('Network.emulateNetworkConditions',
        {offline: isSeen && !isThere, latency: 20, downloadThroughput: 250000, uploadThroughput: 250000});
      await phone.tools.send('Network.enable');
      await line(true);
      await phone.page.waitForRequest(request => request.headers().range, {timeout: 180000});
      isGone = true;
      await line(false);
      await phone.page.waitForTimeout(2500);
      isGone = false;
      await line(true);
      await phone.page.waitForResponse(response => response.status() == 206, {timeout: 10000});  // no picture waits for a whole pack
      await close();
    }
  },
  async 'a proxy has something else to say'() {
    const {phone, asked, close} = await open({
      'brakmoor.': [other(502), other(200), other(200)], 'game.': [other(200)], 'first.': Array(1000).fill(other(200))});
    await phone.until(() => asked('first.'), 90);
    await phone.page.waitForTimeout(5000);
    assert.ok(asked('first.') < 8, `asked ${asked('first.')} times for a part that comes wrong`);
    assert.equal(await phone.page.locator('#sorry').count(), 0);
    await close();
  },
  async 'no line at all for a while, before the first picture or behind it'() {
    await Promise.all([['brakmoor.', 'game.'], ['first.']].map(async files => {
      let isBack = false;
      const cut = {shift: () => isBack ? undefined : answer => answer.destroy()};
      const {phone, close} = await open(Object.fromEntries(files.map(name => [name, cut])));
      await phone.page.getByText('The game did not arrive').waitFor({timeout: 90000});
      isBack = true;
      await phone.page.locator('#sorry').waitFor({state: 'detached', timeout: 30000});
      await getsIn(phone);
      await close();
    }));
  },
};

for (const [name, test] of Object.entries(tests)) {
  if (!name.includes(word)) continue;
  const begin = Date.now();
  await test();
  console.log('fine:', name, Math.round((Date.now() - begin) / 1000), 's');
}
await Phone.close();
process.exit();
