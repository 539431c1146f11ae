// Usage: node account.test.mjs: a player links an account elsewhere. The browser deletes all that it has kept for him, and
// he gets it back by signing in. Has a service of its own, with somebody who vouches for players.
import {spawn} from 'node:child_process';
import fs from 'node:fs';
import http from 'node:http';
import os from 'node:os';
import path from 'node:path';
import {fileURLToPath} from 'node:url';
import {Phone} from './Phone.mjs';

// Knows one player, Anna, and asks her nothing.
let nonce;
const provider = http.createServer((request, answer) => {
  const asked = new URL(request.url, issuer), json = data => answer.end(JSON.stringify(data));
  const part = data => Buffer.from(JSON.stringify(data)).toString('base64url');
  if (asked.pathname == '/page') {
    nonce = asked.searchParams.get('nonce');
    const back = new URLSearchParams({code: 'c0de', state: asked.searchParams.get('state')});
    answer.writeHead(302, {Location: `${asked.searchParams.get('redirect_uri')}?${back}`}).end();
  } else if (asked.pathname == '/token') {
    const token = {iss: issuer, aud: 'game', sub: 'Anna', nonce, exp: Math.floor(Date.now() / 1000) + 60};
    json({id_token: `${part({})}.${part(token)}.x`});
  } else {
    json({issuer, authorization_endpoint: `${issuer}/page`, token_endpoint: `${issuer}/token`});
  }
});
await new Promise(done => provider.listen(0, '127.0.0.1', done));
const issuer = `http://127.0.0.1:${provider.address().port}`;

const house = fileURLToPath(new URL('../..', import.meta.url)), folder = fs.mkdtempSync(path.join(os.tmpdir(), 'account-'));
fs.writeFileSync(path.join(folder, 'secret'), 'secret');
const service = spawn(path.join(house, 'build/release/brakmoor-server'),
  ['--page', path.join(house, 'build/page/site'), '--listen', '127.0.0.1:0', '--data', path.join(folder, 'data'),
    '--provider', `social=${issuer},game,${path.join(folder, 'secret')}`], {stdio: ['ignore', 'pipe', 'pipe']});
process.on('exit', () => {
  service.kill('SIGKILL');
  fs.rmSync(folder, {recursive: true, force: true});
});
const port = await new Promise(done => {
  for (const stream of [service.stdout, service.stderr])
    stream.on('data', text => { const found = /listens on port (\d+)/.exec(text); if (found) done(found[1]); });
});
const address = `http://127.0.0.1:${port}/?scene=Menu`, seconds = 120;

// A player who has learnt everything, in a browser that knows nothing yet.
async function begin(level, gems) {
  const phone = await Phone.open(address, {size: [568, 320], density: 1});
  await phone.until(() => phone.see(), seconds, 'the game begins');
  await phone.page.evaluate(([level, gems]) => {
    const player = {Money: gems, Level: level, IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true};
    FS.writeFile('/player/playerdata', JSON.stringify({SavedPlayerData: player}));
    FS.writeFile('/player/playerstuffdata', JSON.stringify({SavedPlayerStuffData: {SyncXp: gems}}));  // how far he is
    Saves.changed('/player');
  }, [level, gems]);
  await phone.page.waitForTimeout(500);
  await phone.page.reload();
  await has(phone, gems);
  return phone;
}
const has = (phone, gems) =>
  phone.until(async () => (await phone.see('MoneyTxt'))?.text == gems, seconds, `${gems} gems are there`);
// A dialog comes flying: touched too early, a button is missed.
async function tapAtRest(phone, name) {
  let place;
  await phone.until(async () => {
    const last = place, seen = await phone.see(name);
    await phone.page.waitForTimeout(500);
    return (place = seen?.isTouchable && seen.y) && place == last;
  }, seconds, `${name} has come to rest`);
  await phone.tap(name);
}
async function signIn(phone) {
  for (const button of ['AvatarInfoBtn', 'LoginBtn', 'SocialBtn']) await tapAtRest(phone, button);
}
const saved = phone => phone.page.waitForResponse(answer =>
  answer.request().method() == 'PUT' && answer.url().endsWith('/files/playerstuffdata'), {timeout: seconds * 1000});

const first = await begin(3, 500), isSaved = saved(first);
await signIn(first);
await isSaved;
await first.context.close();

const again = await begin(1, 7);
await signIn(again);
await has(again, 500);
await Phone.close();
process.exit(0);
