// Usage: node two-phones.test.mjs ADDRESS: two phones scan the same code and fight each other to the end. They agree who won.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

// The machine draws for both: with larger pictures the battle would be slower than life.
const small = {size: [568, 320]};
const phones = await Promise.all([1, 2].map(() => Phone.open(process.argv[2] + '?meet', small)));
const [eager, calm] = phones;
await Promise.all(phones.map(phone => phone.scene('GameScene', 120)));
const read = async (phone, name) => (await phone.see(name))?.text ?? '';

// Their clocks agree, though one has been covered and the other one has hung.
await Promise.all(phones.map(phone => phone.until(() => phone.clock(), 60, 'the fight')));
await calm.cover(true);
await calm.page.waitForTimeout(4000);
await calm.cover(false);
const agree = async why => {
  await calm.page.waitForTimeout(1000);
  await calm.until(async () => {
    const [one, other] = await Promise.all(phones.map(phone => phone.clock()));
    return Math.abs(one - other) < 3;
  }, 10, `their clocks agree though ${why}`);
};
await agree('one was covered');
await eager.run(() => { for (const end = performance.now() + 4000; performance.now() < end;); });
await agree('one has hung');

// Two who play alike may fight for ten minutes. One sends horsemen whenever he can, the other a single team. That takes a
// minute of the battle's time, which a busy machine makes longer.
const axe = 0.13, horse = 0.3;  // where their cards lie
async function play(phone, card, price, teams = Infinity) {
  for (let sent = 0; !await phone.see('OkBtn');) {
    const energy = +await read(phone, 'EnergyCurrentText');
    if (sent < teams && energy >= price) {
      await phone.drag([card, 0.88], [0.38, 0.35 + Math.random() * 0.25], 100);
      sent += +await read(phone, 'EnergyCurrentText') < energy;
    }
    await phone.page.waitForTimeout(200);
  }
}
const late = new Promise((_, fail) => setTimeout(async () => {
  const known = phones.map(async phone => [(await phone.see()).scene, await read(phone, 'BattleTimeTxt')]);
  fail(new Error(`no end; the phones know ${JSON.stringify(await Promise.all(known))}`));
}, 300000));
await Promise.race([late, Promise.all([play(eager, horse, 4), play(calm, axe, 2, 1)])]);

// One gains trophies, whoever that is; the other has none yet to lose.
const haveWon = await Promise.all(phones.map(async phone => {
  await phone.until(async () => (await phone.see('OkBtn')).isTouchable, 60, 'all is counted');
  return parseInt(await read(phone, 'TrophyTxt')) > 0;
}));
assert.deepEqual(haveWon.sort(), [false, true]);
for (const phone of phones) assert.deepEqual(phone.errors, []);

// A phone that ends the game there has kept the battle to be watched again.
await eager.kill();
const later = await Phone.open(process.argv[2] + '?scene=Menu', {...small, context: eager.context});
await later.until(() => later.see(), 60, 'the game begins again');
assert.ok(await later.page.evaluate(() => FS.analyzePath('/player/1/datacommands').exists));
await Phone.close();
process.exit(0);
