// Usage: node turned.test.mjs ADDRESS: a phone whose rotation is locked, without a whole screen, as iPhones are. A touch
// turns the game instead, and everything is where the player sees it.
import assert from 'node:assert/strict';
import {playAskedCard} from './firstDay.mjs';
import {Phone} from './Phone.mjs';

const size = [390, 844];
async function open(words) {
  const phone = await Phone.open('about:blank', {size});
  await phone.page.addInitScript(() => ['r', 'webkitR'].forEach(begin => delete Element.prototype[begin + 'equestFullscreen']));
  await phone.tools.send('Emulation.setSafeAreaInsetsOverride', {insets: {top: 47, bottom: 34}});
  await phone.page.goto(process.argv[2] + words);
  assert.ok(await phone.page.locator('#upright').isVisible());
  await phone.touchAt([0.5, 0.5]);
  assert.ok(!await phone.page.locator('#upright').isVisible());
  // From now on places are those of the game: its upper edge lies at the right.
  phone.touch = (type, place) => Phone.prototype.touch.call(phone, type, place && [1 - place[1], place[0]]);
  return phone;
}
const isTurned = phone => phone.page.evaluate(() => document.body.getBoundingClientRect().width < document.body.clientWidth);

const phone = await open('');
await phone.scene('TutorialGameScene');
await playAskedCard(phone);  // nowhere else does it land
assert.deepEqual(await phone.page.evaluate(() => Canvas.measure()), [844, 390, 47, 0, 34, 0, 1]);
await phone.page.setViewportSize({width: size[1], height: size[0]});
await phone.until(async () => !await isTurned(phone), 5, 'the page turns back with the phone');
assert.deepEqual(phone.errors, []);
await phone.context.close();

// A keyboard comes upright, so what is typed is upright too.
const typist = await open('?scene=Debug/Typing');
await typist.tap('CodeTxt');
await typist.until(() => typist.page.evaluate(() => document.activeElement.tagName == 'INPUT'), 10, 'a text field with the focus');
assert.ok(!await isTurned(typist));
const {x, y, width, height} = await typist.page.locator('input').boundingBox();
assert.ok(x > 0 && x + width < size[0] && y > 0 && y + height < size[1] / 2 && width > height, 'it can be read');
await typist.page.keyboard.type('AB12');
await typist.page.keyboard.press('Enter');
await typist.until(async () => (await typist.see('CodeTxt')).text == 'AB12', 10, 'what is typed arrives');
await typist.until(() => isTurned(typist), 5, 'the game lies again');
assert.deepEqual(typist.errors, []);
await Phone.close();
