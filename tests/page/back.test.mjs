// Usage: node back.test.mjs ADDRESS: the phone's back button closes what is open, and ends no battle at one touch.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

const phone = await Phone.open(process.argv[2] + '?meet', {size: [568, 320]});
const back = () => phone.page.evaluate(() => history.back());
await phone.until(async () => (await phone.see('CancelBtn'))?.isTouchable, 60, 'he looks for his friend');
await phone.touchAt([0.9, 0.5]);
await back();
await phone.scene('TutorialGameScene');  // he looks no longer

const warning = phone.page.locator('.whisper');
for (const place of [[0.5, 0.2], [0.5, 0.3]]) {
  await phone.until(() => phone.see('DeployMark'), 60, 'the battle');
  await phone.touchAt(place);
  await back();
  await warning.waitFor({timeout: 15000});
  await warning.waitFor({state: 'detached', timeout: 20000});
  assert.equal((await phone.see()).scene, 'TutorialGameScene');
}
// What can't be closed takes the button too, but never the warning.
await phone.run(() => { _touchesBack = () => true; });
await phone.touchAt([0.5, 0.2]);
for (let i = 0; i < 3; ++i) await back();
await warning.waitFor({timeout: 15000});
assert.deepEqual(phone.errors, []);
await back();
await phone.until(() => phone.page.url() == 'about:blank', 10, 'the second one in a row leaves the page');
await Phone.close();
