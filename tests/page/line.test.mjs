// Usage: node line.test.mjs ADDRESS: two phones fight. One of them is busy for a long time, as when it loads, and then its
// line breaks for four seconds and comes back over another network. Neither may cost anybody the battle.
import assert from 'node:assert/strict';
import net from 'node:net';
import {Phone} from './Phone.mjs';

const service = new URL(process.argv[2] ?? 'http://127.0.0.1:7780/');

// Everything between the second phone and the service goes this way.
const connections = new Set();
let isBroken = false;
const way = net.createServer(phone => {
  const far = net.connect(service.port, service.hostname), both = [phone, far];
  connections.add(both);
  both.forEach((end, i) => {
    end.on('data', bytes => both[1 - i].write(bytes));
    end.on('close', () => { both[1 - i].destroy(); connections.delete(both); });
    end.on('error', () => {});
    if (isBroken) end.pause();
  });
});
await new Promise(done => way.listen(0, '127.0.0.1', done));
async function breakLine(milliseconds) {
  const old = [...connections];
  isBroken = true;
  old.flat().forEach(end => end.pause());  // nobody is told
  await new Promise(done => setTimeout(done, milliseconds));
  isBroken = false;
  old.flat().forEach(end => end.destroy());
  [...connections].flat().forEach(end => end.resume());
}

const phones = await Promise.all([Phone.open(`${service}?meet`), Phone.open(`http://127.0.0.1:${way.address().port}/?meet`)]);
const [calm, troubled] = phones;
await Promise.all(phones.map(phone => phone.scene('GameScene', 150)));
const fight = async why => {
  await Promise.all(phones.map(async phone => {
    const from = await phone.clock();
    await phone.until(async () => await phone.clock() > from + 6, 60, `the battle goes on ${why}`);
    assert.equal((await phone.see()).scene, 'GameScene', why);
    assert.equal(await phone.see('OkBtn'), null, why);
  }));
  console.log('fine:', why);
};
for (const phone of phones) await phone.until(() => phone.clock(), 60, 'the battle begins');
await fight('from the start');
await troubled.page.evaluate(() => { for (const end = Date.now() + 12000; Date.now() < end;); });
await fight('after it was busy');
await breakLine(4000);
await fight('after the line broke');
await Phone.close();
way.close();
process.exit(0);
