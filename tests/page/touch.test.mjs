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
    await phone.page.keyboard.type('Жук 😀');
    await phone.touchAt([0.5, 0.2]);
    await phone.until(() => field('field.tagName != "INPUT"'), 5, 'a touch elsewhere ends it');
    assert.equal(await text('NameTxt'), 'Жук 😀');
    // The picture moves back under a finger that ends typing, which still means what it has touched.
    const top = () => phone.run(() => document.getElementById('canvas').getBoundingClientRect().top);
    await phone.tap('CodeTxt');
    await phone.until(top, 10, 'the picture makes room for the keyboard');
    const {x, y} = await phone.see('NameTxt');
    await phone.touch('touchStart', [x, y + await top() / phone.size[1]]);
    await phone.until(async () => await top() == 0, 5, 'the picture is back');
    await phone.touch('touchEnd');
    await phone.until(() => field('field.value == "Жук 😀"'), 5, 'the field that was touched is open');
    await phone.page.keyboard.press('Enter');
    // The browser writes what the game's font lacks: some of the picture is covered, and some is not.
    const covered = await phone.page.evaluate(() => {
      const at = Letters.write('Жук', 40), [advance, , , width, height] = HEAPF32.subarray(at >> 2, (at >> 2) + 5);
      const alphas = HEAPU8.subarray(at + 20, at + 20 + width * height * 4).filter((_, i) => i % 4 == 3);
      return advance > 40 && alphas.filter(alpha => alpha > 128).length / alphas.length;
    });
    assert.ok(covered > 0.1 && covered < 0.8, `${covered} of it`);
    return phone;
  },

  async 'a wheel scrolls the list and not the page, and Escape closes'() {
    const phone = await Phone.open(`${address}?scene=Menu`);
    await phone.teach({Money: 500, Level: 3});
    await phone.go(`${address}?scene=Menu`);
    await phone.tap('SettingBtn', 60);
    await phone.until(async () => (await phone.see('SoundToggle'))?.isTouchable, 10, 'the settings');
    await phone.page.keyboard.press('Escape');
    await phone.until(async () => (await phone.see('SettingBtn'))?.isTouchable, 10, 'they are closed');
    await phone.tap('Shop', 60);
    const place = async () => (await phone.see('TOME_OF_GLORY_1'))?.y;
    let last;
    await phone.until(async () => {
      await phone.page.waitForTimeout(500);
      const before = last;
      return (last = await place()) && last == before;
    }, 60, 'the shop has come to rest');
    await phone.page.mouse.move(phone.size[0] / 2, phone.size[1] / 2);
    await phone.page.mouse.wheel(0, 100);
    await phone.until(async () => last - await place() > 0.05, 5, 'the list goes up');
    await phone.page.keyboard.down('Control');
    await phone.page.mouse.wheel(0, -300);
    await phone.page.keyboard.up('Control');
    await phone.page.waitForTimeout(300);
    assert.deepEqual(await phone.page.evaluate(() => [visualViewport.scale, innerWidth, scrollY]), [1, phone.size[0], 0]);
    return phone;
  },

  async 'two fingers at once, and one that is taken away'() {
    const phone = await Phone.open(`${address}?scene=GameScene`);
    const touch = (type, fingers) => phone.tools.send('Input.dispatchTouchEvent', {type, touchPoints:
      Object.entries(fingers).map(([id, [x, y]]) => ({x: x * phone.size[0], y: y * phone.size[1], id: +id}))});
    const place = async name => { const seen = await phone.see(name); return [seen.x, seen.y]; };
    await phone.until(async () => (await phone.see('StickerChatBtn'))?.isTouchable, 60, 'the battle');
    const canPay = () => phone.until(async () => (await phone.see('EnergyCurrentText')).text >= 7, 60, 'enough for any card');
    // Energy comes back by itself. Each time that there is less, a card was played.
    await phone.run(() => {
      let last = 0;
      window.played = 0;
      (function look() {
        const energy = +game.see('EnergyCurrentText').text;
        played += energy < last;
        last = energy;
        requestAnimationFrame(look);
      })();
    });
    const played = () => phone.run(() => window.played);
    const arePlayed = (count, why) => phone.until(async () => await played() == count, 5, why);
    await canPay();
    const card = await place('ContentPnl'), button = await place('StickerChatBtn'), field = [0.33, 0.5];
    await touch('touchStart', {1: card});
    await touch('touchMove', {1: field});
    await touch('touchStart', {1: field, 2: button});
    await phone.page.waitForTimeout(100);
    await touch('touchEnd', {2: button});
    await phone.until(async () => (await phone.see('StickerGroupPnl'))?.isTouchable, 5, 'the other finger opens the stickers');
    await touch('touchMove', {1: [0.33, 1.4]});  // out of the page, and back
    await phone.page.waitForTimeout(200);
    await touch('touchMove', {1: field});
    await phone.page.waitForTimeout(200);
    assert.equal(await played(), 0);
    await touch('touchEnd', {});
    await arePlayed(1, 'the card is played');

    await canPay();
    await touch('touchStart', {1: card});
    await touch('touchMove', {1: [0.33, 0.72]});
    await phone.page.waitForTimeout(200);
    await touch('touchCancel', {});
    const goesHome = why => phone.until(async () => Math.abs((await place('ContentPnl'))[1] - card[1]) < 0.03, 5, why);
    await goesHome('the card goes home');
    await arePlayed(2, 'its team is dropped where the finger was lost');

    // Nothing is dropped from a card that is held while the phone is turned, also where the browser takes the finger away first.
    const [width, height] = phone.size;
    for (const isCanceled of [false, true]) {
      await canPay();
      await touch('touchStart', {1: card});
      await touch('touchMove', {1: field});
      await phone.page.waitForTimeout(200);
      if (isCanceled) await touch('touchCancel', {});
      for (const size of [{width: height, height: width}, {width, height}]) {
        await phone.page.setViewportSize(size);
        await phone.page.waitForTimeout(300);
      }
      await goesHome('the card goes home from a phone that was turned');
      if (!isCanceled) await touch('touchEnd', {});
      await phone.page.waitForTimeout(1000);
      assert.equal(await played(), 2, 'a card was played by turning the phone');
    }

    // Another application comes in the middle of a drag. The browser may tell no end of that touch.
    await canPay();
    await touch('touchStart', {1: card});
    await touch('touchMove', {1: field});
    await phone.page.waitForTimeout(200);
    await phone.cover(true);
    await phone.cover(false);
    await goesHome('the card is free while the finger is still there');
    await touch('touchMove', {1: [0.3, 0.5]});
    await touch('touchEnd', {});
    await arePlayed(3, 'that one is dropped too');
    // Or even before the game has heard of its begin.
    await canPay();
    await phone.page.evaluate(([x, y]) => {
      const target = document.getElementById('canvas'), cover = isHidden => {
        Object.defineProperty(document, 'hidden', {value: isHidden, configurable: true});
        document.dispatchEvent(new Event('visibilitychange', {bubbles: true}));
      };
      const finger = y => new Touch({identifier: 7, target, clientX: x * innerWidth, clientY: y * innerHeight});
      for (const [name, at] of [['touchstart', y], ['touchmove', 0.5]])
        target.dispatchEvent(new TouchEvent(name, {touches: [finger(at)], changedTouches: [finger(at)]}));
      cover(true);
      cover(false);
    }, card);
    await phone.page.waitForTimeout(1000);
    await goesHome('the card lies where it was');
    assert.equal(await played(), 3, 'nothing was played');
    return phone;
  },

  async 'a game that can not be seen waits'() {
    const phone = await Phone.open(`${address}?scene=GameScene`);
    const stands = async () => {
      const before = await phone.clock();
      await phone.page.waitForTimeout(1500);
      return before == await phone.clock();
    };
    await phone.until(() => phone.clock(), 60, 'the battle');
    const [width, height] = phone.size;
    await phone.page.setViewportSize({width: height, height: width});
    await phone.page.locator('#upright').waitFor({timeout: 15000});
    await phone.until(stands, 10, 'upright');
    await phone.page.setViewportSize({width, height});
    await phone.until(async () => !await stands(), 10, 'it goes on');
    assert.ok(!await phone.page.locator('#upright').isVisible());
    await phone.cover(true);
    assert.ok(await stands(), 'covered');
    await phone.cover(false);
    await phone.until(async () => !await stands(), 10, 'back from another application');
    return phone;
  },
};

for (const [name, test] of Object.entries(tests)) {
  const phone = await test();
  // A battle that is the first scene of all begins before its music has arrived.
  assert.deepEqual(phone.errors.filter(error => !error.startsWith('There is no sound')), []);
  await phone.context.close();
  console.log('fine:', name);
}
await Phone.close();
