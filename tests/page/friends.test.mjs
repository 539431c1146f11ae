// Usage: node friends.test.mjs ADDRESS: two new players open a friend's link and fight at once. One loads the page anew in
// the middle of that, and the other one reads that he is gone. The first lesson waits for both.
import {Phone} from './Phone.mjs';

const small = {size: [568, 320]};
const phones = await Promise.all([1, 2].map(() => Phone.open(process.argv[2] + '?meet&fbclid=IwAR0x', small)));
await Promise.all(phones.map(phone => phone.scene('GameScene', 120)));
const [calm, hasty] = phones;
for (const phone of phones)
  await phone.until(() => phone.page.evaluate(() => !location.search), 60, 'the address is that of his own game');
await hasty.page.reload({waitUntil: 'commit'});
await hasty.scene('TutorialGameScene');
await calm.until(async () => {
  const button = await calm.see('OkBtn');
  if (button?.isTouchable) await calm.touchAt([button.x, button.y]);  // it may still be on its way in
  return (await calm.see()).scene == 'TutorialGameScene';
}, 120, 'he goes on');
await calm.until(async () => await calm.see('TutHighlight'), 60, 'the first card is asked for');
await Phone.close();
process.exit(0);
