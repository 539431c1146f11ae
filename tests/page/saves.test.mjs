// Usage: node saves.test.mjs ADDRESS: what the player was shown as his is there after the page was killed at that moment.
import {strict as assert} from 'node:assert';
import {Phone} from './Phone.mjs';

const [, , address] = process.argv;
const menu = address + '?scene=Menu';

// Ends the page's process as a phone does that needs the memory: nothing in the page hears of it.
async function kill(phone) {
  const tools = await phone.context.browser().newBrowserCDPSession();
  const {processInfo} = await tools.send('SystemInfo.getProcessInfo');
  const crashed = phone.page.waitForEvent('crash');
  for (const {type, id} of processInfo) if (type == 'renderer') process.kill(id, 'SIGKILL');
  await crashed;
  await phone.page.close();
}

// Lets the page stand still for ever after so many frames since the player's record changed, before the browser can show
// the last of them, and tells what it was about to show and had saved.
const standStill = (phone, frames) => phone.page.evaluate(frames => new Promise(answer => {
  const files = folder => Object.fromEntries(FS.readdir(folder).filter(name => name[0] != '.').flatMap(name => {
    const path = folder + '/' + name;
    return FS.isDir(FS.stat(path).mode) ? Object.entries(files(path)) : [[path, FS.readFile(path, {encoding: 'utf8'})]];
  }));
  const record = () => FS.readFile('/player/playerdata', {encoding: 'utf8'});
  const before = record(), next = requestAnimationFrame;
  window.requestAnimationFrame = call => next(time => {
    call(time);
    if (record() == before || frames-- > 0) return;
    queueMicrotask(() => {
      console.log('DEAD ' + JSON.stringify({money: game.see('MoneyTxt').text, files: {...files('/player'), ...files('/player-online')}}));
      for (;;);
    });
  });
  answer();
}), frames);

// What a page without the game finds.
async function stored(context) {
  const page = await context.newPage();
  await page.goto(address + 'page.css');
  const files = await page.evaluate(() => new Promise(answer => {
    indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
      const files = {}, decoder = new TextDecoder();
      base.transaction('files').objectStore('files').openCursor().onsuccess = ({target: {result: piece}}) => {
        if (!piece) return base.close(), answer(files);
        const path = piece.key.slice(0, piece.key.lastIndexOf('/'));
        files[path] = (files[path] || '') + decoder.decode(piece.value.bytes);
        piece.continue();
      };
    };
  }));
  await page.close();
  return files;
}

async function beginRich() {
  const phone = await Phone.open(menu);
  await phone.until(async () => (await phone.see())?.scene, 60, 'the game begins');
  await phone.page.evaluate(() => {
    FS.writeFile('/player/playerdata', JSON.stringify({SavedPlayerData: {
      Money: 500, Level: 3, IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true}}));
    Saves.changed('/player/playerdata');
  });
  await kill(phone);
  return phone.context;
}

const context = await beginRich();
let money = '500';
for (const frames of [0, 1, 3, 10, 30]) {
  const phone = await Phone.open(menu, {context});
  await phone.scene('Menu');
  await phone.until(async () => (await phone.see('MoneyTxt'))?.text == money, 20, `${money} gems are still there`);
  await phone.tap('Shop');
  await phone.until(async () => (await phone.see('TOME_OF_GLORY_1'))?.isTouchable, 20, 'the shop is open');
  const dead = phone.page.waitForEvent('console', {predicate: message => message.text().startsWith('DEAD')});
  await standStill(phone, frames);
  phone.tap('TOME_OF_GLORY_1').catch(() => {});
  const last = JSON.parse((await dead).text().slice(5));
  await kill(phone);
  assert.deepEqual(await stored(context), last.files);
  const {Money} = JSON.parse(last.files['/player/playerdata']).SavedPlayerData;
  assert.equal(Money, money - 2);
  console.log(`killed ${frames} frames after a purchase, with ${last.money} gems on the screen: ${Money} are there`);
  money = String(Money);
}
await Phone.close();
