// A page of the browser of iPhones goes while it opens the player's files, and while a browser that takes its time has not
// yet answered. The next page has them all the same. No game is needed for it: a page that buys one thing at each visit.
import assert from 'node:assert/strict';
import fs from 'node:fs';
import http from 'node:http';
import path from 'node:path';
import {ApplePhone} from './ApplePhone.mjs';
import {house} from './Service.mjs';

const site = path.join(house, 'build/page/site'), saves = fs.readdirSync(site).find(name => /^Saves.*js$/.test(name));

// Runs before the player's files are asked for.
function prepare() {
  window.Notices = {say: (text, word, act) => { window.notice = {text, act}; }, unsay: () => { window.notice = undefined; }};
  const files = {}, path = '/player/purse';
  window.FS = {
    mkdirTree() {}, utime() {}, isFile: () => true, stat: () => ({mtime: new Date()}),
    writeFile: (path, bytes) => { files[path] = Uint8Array.from(bytes); },
    analyzePath: path => ({object: files[path] && {contents: files[path], usedBytes: files[path].length}}),
  };
  window.go = address => {
    isThere = false;
    location.href = address;
  };
  window.purse = () => files[path] ? files[path][0] : 0;
  window.buy = () => {
    files[path] = Uint8Array.of(purse() + 1);
    Saves.changed(path);
    return purse();
  };

  // Where the machine is busy, other pages need more than a moment to answer.
  const later = window.setTimeout;
  window.setTimeout = (call, milliseconds) => later(call, Math.max(milliseconds, 1000));

  if (localStorage.getItem('isDeaf')) window.BroadcastChannel = undefined;
  if (location.search == '?leave') {
    const open = IDBFactory.prototype.open, leave = () => go('/');
    let last;
    addEventListener('pagehide', () => open.call(indexedDB, last));
    IDBFactory.prototype.open = function(...words) {
      last = words[0];
      const request = open.apply(this, words);
      request.addEventListener('upgradeneeded', () => {
        const goOn = () => { held.get(0).onsuccess = goOn; }, held = request.result.createObjectStore('a');
        goOn();
        leave();
      });
      return request;
    };
    window.begun = leave;  // nothing is raised
  }
}
const page = `<!doctype html><script>(${prepare})()</script><script src="/saves"></script>
  <script>Saves.mount(FS).then(() => { window.isThere = true; window.begun?.(); })</script>`;

const server = http.createServer(({url}, answer) => {
  answer.setHeader('Content-Type', url == '/saves' ? 'text/javascript' : 'text/html');
  answer.end(url == '/saves' ? fs.readFileSync(path.join(site, saves)) : url == '/nothing' ? '' : page);
});
await new Promise(done => server.listen(0, '127.0.0.1', done));
const address = `http://127.0.0.1:${server.address().port}/`;

const phone = await ApplePhone.open(address + '?leave');
const isThere = () => phone.until(() => phone.run(() => location.search == '' && window.isThere), 10, 'a page has the files');
for (const owned of [1, 2, 3]) {
  await isThere();
  assert.equal(await phone.run(() => {
    buy();
    go('/?leave');
    return purse();
  }), owned);
}
await isThere();

// Another window gets the files, and says so to the first one.
const first = await phone.ask('/window'), {handle: second} = await phone.ask('/window/new', {type: 'window'});
await phone.ask('/window', {handle: second});
await phone.go(address);
await phone.until(() => phone.run(() => window.notice), 10, 'the second window says that the first one has the game');
await phone.run(() => notice.act());
await isThere();
assert.equal(await phone.run(() => buy()), 4);
await phone.ask('/window', {handle: first});
await phone.until(() => phone.run(() => window.notice), 10, 'now the first one says so');

// If it hears nothing, what it still holds doesn't replace them.
await phone.run(() => { localStorage.setItem('isDeaf', 1); go('/'); });
await isThere();
await phone.ask('/window', {handle: second});
await phone.run(() => go('/'));
await isThere();
assert.equal(await phone.run(() => buy() && buy()), 6);
await phone.ask('/window', {handle: first});
await phone.run(() => buy());
await phone.until(() => phone.run(() => purse() == 6), 10, 'the first window begins anew with what the second one has saved');

// Who played before pages counted their turns goes on with all that he had, also with what his last page handed on. A damaged
// file costs no other one, and stays.
await phone.go(address.replace('127.0.0.1', 'localhost') + 'nothing');
await phone.run(() => {
  const file = '/player/purse/000000', request = indexedDB.open('brakmoor', 57);
  localStorage.setItem('brakmoor-rest', JSON.stringify(
    {version: 57, paths: ['/player/purse'], pieces: [{key: file, time: 0, text: String.fromCharCode(8)}]}));
  request.onupgradeneeded = () => {
    const files = request.result.createObjectStore('files');
    files.put({time: 0, bytes: Uint8Array.of(7)}, file);
    files.put(null, '/player/damaged/000000');
  };
  request.onsuccess = () => { request.result.close(); location.href = '/'; };
});
await isThere();
assert.equal(await phone.run(() => purse()), 8);
await phone.run(() => { buy(); go('/'); });
await isThere();
assert.equal(await phone.run(() => purse()), 9);
await phone.run(() => {
  indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
    const files = base.transaction('files').objectStore('files');
    files.get('/player/damaged/000000').onsuccess = ({target: {result}}) => { window.damaged = result; };
  };
});
await phone.until(() => phone.run(() => window.damaged === null), 10, 'the damaged file is where it was');
ApplePhone.close();
process.exit();
