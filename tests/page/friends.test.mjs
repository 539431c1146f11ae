// Usage: node friends.test.mjs ADDRESS: two new players open a friend's link, one of them over a thin line. They fight as
// soon as both can, and never in vain. One loads the page anew in the middle of that, and the other one reads that he is
// gone. The first lesson waits for both.
import assert from 'node:assert/strict';
import {Line} from './Line.mjs';
import {Phone} from './Phone.mjs';

const small = {size: [568, 320]};
const thin = await Line.open(process.argv[2], {megabits: 1, delay: 150});
const phones = await Promise.all([process.argv[2], thin.address].map(address => Phone.open(address + '?meet&fbclid=IwAR0x', small)));
const begin = Date.now();
await Promise.all(phones.map(async phone => {
  await phone.scene('GameScene', 120);
  await phone.until(async () => {
    assert.equal((await phone.see()).scene, 'GameScene', 'they fight when they have met');
    return phone.clock();
  }, 60, 'the fight');
}));
assert.ok(Date.now() - begin < 120000, `they fight after ${(Date.now() - begin) / 1000} s`);  // 50 on a machine with time
const [calm, hasty] = phones;
const [one, other] = await Promise.all(phones.map(phone =>
  phone.until(() => phone.run(() => /^[?]with=\w+$/.exec(location.search)?.[0]), 60, 'the address is that of his own game')));
assert.equal(one, other, 'they find each other again');
const left = Date.now();
await hasty.page.reload({waitUntil: 'commit'});
await calm.until(() => calm.see('OkBtn'), 20, 'he hears of it');
assert.ok(Date.now() - left < 8000, `he hears of it after ${(Date.now() - left) / 1000} s`);  // with no word from the other one 10
await hasty.scene('TutorialGameScene');
await calm.until(async () => {
  const button = await calm.see('OkBtn');
  if (button?.isTouchable) await calm.touchAt([button.x, button.y]);  // it may still be on its way in
  return (await calm.see()).scene == 'TutorialGameScene';
}, 120, 'he goes on');
await calm.until(async () => await calm.see('TutHighlight'), 60, 'the first card is asked for');
await Phone.close();
process.exit(0);
