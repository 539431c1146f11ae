// A service gets a new version while one player stands in the menu and another fights. The first has the new page when he
// comes back to it; the second fights on. A newcomer plays between two processes of both versions. Later the service misses
// a file.
import assert from 'node:assert/strict';
import {execFileSync} from 'node:child_process';
import fs from 'node:fs';
import http from 'node:http';
import path from 'node:path';
import {Phone} from './Phone.mjs';
import {house, makeFolder, Service} from './Service.mjs';

const small = {size: [568, 320]}, seconds = 120;

// Each version is installed over the last one, as on a real machine. They differ in one script.
const place = makeFolder(), built = path.join(place, 'build/page/site'), page = path.join(place, 'there/page');
fs.cpSync(path.join(house, 'build/page/site'), built, {recursive: true});
fs.cpSync(path.join(house, 'cmake/InstallPage.cmake'), path.join(place, 'cmake/InstallPage.cmake'));
const install = () => execFileSync('cmake',
  ['-D', `CMAKE_INSTALL_PREFIX=${place}/there`, '-P', path.join(place, 'cmake/InstallPage.cmake')]);
function buildNext() {
  const old = fs.readdirSync(built).find(name => /^page\.\w+\.js$/.test(name)), next = 'page.0123456789abcdef.js';
  fs.writeFileSync(path.join(built, next), fs.readFileSync(path.join(built, old)) + '\n// new');
  for (const name of [old, old + '.gz', 'index.html.gz']) fs.rmSync(path.join(built, name), {force: true});
  const index = path.join(built, 'index.html');
  fs.writeFileSync(index, fs.readFileSync(index, 'utf8').replace(old, next));
}
const isNew = phone => phone.run(() => [...document.scripts].some(({src}) => src.includes('0123456789abcdef')));

install();
const service = await Service.start({page});
const waiting = await Phone.open(service.address + '?scene=Menu', small);
await waiting.teach({Money: 500, Level: 3});
await waiting.go(service.address);
await waiting.until(async () => (await waiting.see('MoneyTxt'))?.text == 500, seconds, 'one is in the menu');
const fighting = await Phone.open(service.address + '?scene=GameScene', small);
await fighting.until(() => fighting.clock(), seconds, 'one fights');

const last = await Service.start({page});  // a process that will be renewed later
await waiting.page.route('**/cards.*.pack', route => route.fulfill({status: 404}));
buildNext();
install();
await service.renew({page});
for (const phone of [waiting, fighting]) {
  await phone.cover(true);
  await phone.cover(false);
}
await waiting.until(() => isNew(waiting).catch(() => false), 20, 'the menu has the new page');
await waiting.until(async () => (await waiting.see('MoneyTxt'))?.text == 500, seconds, 'and all that he had');
await waiting.run(() => { window.isSame = true; });
const before = await fighting.clock();
await fighting.until(async () => await fighting.clock() != before, 20, 'the battle goes on');
assert.equal(await isNew(fighting), false);

// The page comes from the new process, and all else from the old one.
const between = http.createServer((request, answer) => {
  const {port} = request.url == '/' ? service : last;
  const {method, url, headers} = request;
  request.pipe(http.request({port, method, path: url, headers}, response => {
    answer.writeHead(response.statusCode, response.headers);
    response.pipe(answer);
  })).on('error', () => answer.destroy());
});
await new Promise(done => between.listen(0, '127.0.0.1', done));
const newcomer = await Phone.open(`http://127.0.0.1:${between.address().port}/`, small);
await newcomer.scene('TutorialGameScene', seconds);
assert.equal(await isNew(newcomer), true);

// What is missing holds nobody up in the menu. A battle that needs it can't begin: there the page does, if it hasn't just come.
await waiting.until(() => waiting.run(() => performance.now() > 10000), 20);
assert.equal(await waiting.run(() => window.isSame), true);
await waiting.tap('PracticeBtn');
await waiting.until(() => waiting.run(() => !window.isSame).catch(() => false), 20, 'the page begins again');
await waiting.page.unroute('**/cards.*.pack');
await waiting.until(async () => (await waiting.see())?.scene == 'Menu', seconds, 'the menu');
await Phone.close();
process.exit(0);
