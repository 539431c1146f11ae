// Usage: node account.test.mjs: a player links an account elsewhere, when he has first closed the page that opened for it.
// The browser deletes all that it has kept for him. He gets it back by signing in on an iPhone, where he has begun another
// kingdom meanwhile. Has a service of its own, with somebody who vouches for players.
import fs from 'node:fs';
import http from 'node:http';
import path from 'node:path';
import {ApplePhone} from './ApplePhone.mjs';
import {Phone} from './Phone.mjs';
import {makeFolder, Service} from './Service.mjs';

// Knows one player, Anna, and asks her nothing unless he shall.
let nonce, isAsking = true;
const provider = http.createServer((request, answer) => {
  const asked = new URL(request.url, issuer), json = data => answer.end(JSON.stringify(data));
  const part = data => Buffer.from(JSON.stringify(data)).toString('base64url');
  if (asked.pathname == '/page' && isAsking) {
    answer.end('Who are you?');
  } else if (asked.pathname == '/page') {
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

const secret = path.join(makeFolder(), 'secret');
fs.writeFileSync(secret, 'secret');
const service = await Service.start({words: ['--provider', `social=${issuer},game,${secret}`]});
const address = `${service.address}?scene=Menu`, seconds = 120;

const pause = milliseconds => new Promise(done => setTimeout(done, milliseconds));

// A player who has learnt everything, in a browser that knows nothing yet.
async function begin(Kind, level, gems) {
  const phone = await Kind.open(address, {size: [568, 320]});
  await phone.teach({Money: gems, Level: level}, {SyncXp: 1e6 + gems});  // how far he is
  await phone.go(address);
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
    await pause(500);
    return (place = seen?.isTouchable && seen.y) && place == last;
  }, seconds, `${name} has come to rest`);
  await phone.tap(name);
}
async function signIn(phone) {
  for (const button of ['AvatarInfoBtn', 'LoginBtn', 'SocialBtn']) await tapAtRest(phone, button);
}
const answered = (phone, method, path) => phone.page.waitForResponse(answer =>
  answer.ok() && answer.request().method() == method && answer.url().endsWith(path), {timeout: seconds * 1000});

const first = await begin(Phone, 3, 500);
const isCopied = answered(first, 'POST', '/me/identities').then(() => answered(first, 'PUT', '/files/playerstuffdata'));
const [question] = await Promise.all([first.context.waitForEvent('page', {timeout: seconds * 1000}), signIn(first)]);
await question.waitForURL(issuer + '/**');
await question.close();
isAsking = false;
await first.until(async () => {  // it takes the game some seconds to notice
  if (!nonce) await first.tap('SocialBtn');
  await pause(1000);
  return nonce;
}, seconds, 'he can try again');
await isCopied;
await first.context.close();

const again = await begin(ApplePhone, 1, 7);
await signIn(again);
await again.touchAt(await again.until(() => again.run(() => {
  const way = document.querySelector('#sorry button')?.getBoundingClientRect();
  return way && [(way.left + way.width / 2) / innerWidth, (way.top + way.height / 2) / innerHeight];
}), seconds, 'the way to the account'));
await tapAtRest(again, 'KeepBtn0');  // of his two kingdoms that of the account
await has(again, 500);
ApplePhone.close();
await Phone.close();
process.exit(0);
