// What other engines may do in their own way, with that of iPhones: a new player's first minutes, sound, typing, and coming
// back to all that he had.
import assert from 'node:assert/strict';
import {ApplePhone} from './ApplePhone.mjs';
import {firstDay} from './firstDay.mjs';

const phone = await ApplePhone.open(process.argv[2], {size: [568, 320]});
await firstDay(phone);
assert.ok(await phone.run(() => Sound.time() >= 0), 'there is sound since the first touch');
await phone.go(process.argv[2]);
await phone.scene('Menu');

await phone.go(`${process.argv[2]}?scene=Debug/Typing`);
await phone.tap('CodeTxt');
await phone.until(() => phone.run(() => document.activeElement.tagName == 'INPUT'), 10, 'a text field with the focus');
await phone.type('AB12\uE007');  // and Enter
await phone.until(async () => (await phone.see('CodeTxt')).text == 'AB12', 10, 'what is typed arrives');
ApplePhone.close();
