// Usage: node touch.test.mjs ADDRESS: fingers, the keyboard, and a phone that is turned or laid aside.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

const address = process.argv[2] ?? 'http://127.0.0.1:7780/';
const tests = {
  async 'what is typed, composed and pasted reaches the field'() {
    const phone = await Phone.open(`${address}?scene=Debug/Typing`);
    const text = async name => (await phone.see(name)).text;
    const field = read => phone.page.evaluate(`(field => ${read})(document.activeElement)`);
    await phone.tap('CodeTxt');
    await phone.until(() => field('field.tagName == "INPUT"'), 10, 'a text field with the focus');
    // A keyboard covers the lower half of a phone's screen.
    await phone.until(() => field(`field.getBoundingClientRect().bottom < ${phone.size[1] / 2}`), 5, 'it stays in sight');
    await phone.page.keyboard.type('AB');
    await phone.tools.send('Input.imeSetComposition', {text: 'ö12', selectionStart: 3, selectionEnd: 3});
    await phone.tools.send('Input.insertText', {text: 'ö12'});
    await phone.tools.send('Input.insertText', {text: '3456789'});
    await phone.until(() => field('field.value == "ABö123"'), 5, 'no more than six letters');
    await phone.page.keyboard.press('Enter');
    await phone.until(() => field('field.tagName != "INPUT"'), 5, 'the keyboard goes');
    assert.equal(await text('CodeTxt'), 'ABö123');
    assert.equal(await phone.page.evaluate(() => document.getElementById('canvas').getBoundingClientRect().top), 0);

    await phone.tap('NameTxt');
    await phone.until(() => field('field.tagName == "INPUT"'), 10, 'the other field');
    await phone.page.keyboard.type('Alma');
    await phone.touchAt([0.5, 0.6]);
    await phone.until(() => field('field.tagName != "INPUT"'), 5, 'a touch elsewhere ends it');
    assert.equal(await text('NameTxt'), 'Alma');
    return phone;
  },

  async 'two fingers at once, and one that is taken away'() {
    const phone = await Phone.open(`${address}?scene=GameScene`);
    const touch = (type, places) => phone.tools.send('Input.dispatchTouchEvent', {type, touchPoints:
      places.map(([x, y], id) => ({x: x * phone.size[0], y: y * phone.size[1], id}))});
    const place = async name => { const seen = await phone.see(name); return [seen.x, seen.y]; };
    await phone.until(async () => (await phone.see('StickerChatBtn'))?.isTouchable, 60, 'the battle');
    await phone.page.waitForTimeout(6000);  // the cards come, and stamina for them
    const card = await place('ContentPnl'), button = await place('StickerChatBtn');
    const isDragged = async () => Math.abs((await phone.see('ContentPnl')).y - card[1]) > 0.05;
    await touch('touchStart', [card]);
    await touch('touchMove', [[0.3, 0.72]]);
    await phone.until(isDragged, 5, 'the card follows');
    await touch('touchStart', [[0.3, 0.72], button]);
    await phone.page.waitForTimeout(100);
    await touch('touchEnd', [[0.3, 0.72]]);
    assert.ok(await isDragged(), 'the other finger changes nothing');
    await touch('touchMove', [[0.3, 1.4]]);  // out of the page
    await touch('touchMove', [[0.3, 0.7]]);
    await phone.until(isDragged, 5, 'it comes back');
    await touch('touchCancel', []);
    await phone.until(async () => !await isDragged(), 5, 'the card returns');
    return phone;
  },

  async 'a game that can not be seen waits'() {
    const phone = await Phone.open(`${address}?scene=GameScene`);
    const clock = async () => (await phone.see('BattleTimeTxt'))?.text;
    const stands = async () => {
      const before = await clock();
      await phone.page.waitForTimeout(2500);
      return before == await clock();
    };
    await phone.until(async () => await clock() && !await stands(), 60, 'the battle');
    const [width, height] = phone.size;
    await phone.page.setViewportSize({width: height, height: width});
    await phone.page.waitForTimeout(300);
    assert.ok(await phone.page.locator('#upright').isVisible());
    assert.ok(await stands(), 'upright');
    await phone.page.setViewportSize({width, height});
    await phone.until(async () => !await stands(), 5, 'it goes on');
    assert.ok(!await phone.page.locator('#upright').isVisible());
    await phone.tools.send('Page.setWebLifecycleState', {state: 'frozen'});
    await phone.page.waitForTimeout(500);
    await phone.tools.send('Page.setWebLifecycleState', {state: 'active'});
    await phone.until(async () => !await stands(), 5, 'back from another application');
    return phone;
  },
};

for (const [name, test] of Object.entries(tests)) {
  const phone = await test();
  assert.deepEqual(phone.errors, []);
  await phone.context.close();
  console.log('fine:', name);
}
await Phone.close();
