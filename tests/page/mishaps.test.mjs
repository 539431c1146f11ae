// Usage: node mishaps.test.mjs ADDRESS [WORD]: whatever goes wrong, the game goes on, or the player reads why and can begin
// again.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

const [, , address, word = ''] = process.argv;
const notice = phone => phone.page.locator('#sorry');
const reads = async (phone, text, seconds = 30) => {
  await notice(phone).getByText(text).waitFor({timeout: seconds * 1000});
  const {x, y, width, height} = await notice(phone).boundingBox();
  assert.deepEqual([x, y, width, height], [0, 0, ...phone.size], 'it covers all');
  const button = await notice(phone).locator('button').boundingBox();
  assert.ok(button.y > 0 && button.y + button.height < phone.size[1], 'the button is in sight');
};
// Opens the page when `prepare` has seen to what the browser gets.
const openWith = async (prepare, query = '') => {
  const phone = await Phone.open(address + 'v1/config');
  await prepare(phone.page);
  await phone.page.goto(address + query, {waitUntil: 'commit'});
  return phone;
};

const tests = {
  async 'a mistake ends what it happened in, and nothing else'() {
    const phone = await Phone.open(`${address}?scene=GameScene`);
    const goesOn = async (why, seconds = 10) => {
      const before = await phone.clock();
      await phone.until(async () => await phone.clock() != before, seconds, `the battle goes on after ${why}`);
      assert.equal(await notice(phone).count(), 0);
    };
    await phone.until(() => phone.clock(), 60, 'the battle');
    await goesOn('its first pictures', 60);
    // What the game calls in each frame: for its sounds, its picture, and before its steps.
    const fail = (object, name, times, isTrap) => phone.page.evaluate(([object, name, times, isTrap]) => {
      const owner = eval(object), whole = owner[name];
      owner[name] = (...words) => {
        if (times-- <= 0) owner[name] = whole;
        else if (isTrap) ___trap();
        else throw new TypeError('a mistake');
        return whole(...words);
      };
    }, [object, name, times, isTrap]);
    await fail('Canvas', 'measure', 3);
    await goesOn('a mistake in a picture');
    await fail('Canvas', 'measure', 3, true);
    await goesOn('a picture that breaks the program off');
    await fail('Notices', 'isUpright', 3);
    await goesOn('a mistake before a step');
    await fail('Sound', 'time', Infinity);
    await phone.page.waitForTimeout(4000);
    await goesOn('the last sound');
    await fail('Canvas', 'measure', Infinity);
    await reads(phone, 'The game has stumbled');
    await Promise.all([phone.page.waitForEvent('domcontentloaded'), notice(phone).getByText('TRY AGAIN').tap()]);
    await phone.until(() => phone.clock(), 60, 'the battle begins again');
    return phone;
  },

  async 'a part of the game that is gone is asked for a few times'() {
    let count = 0;
    const phone = await openWith(page => page.route('**/first.*.pack', route => {
      ++count;
      return route.fulfill({status: 404});
    }));
    await reads(phone, 'A part of the game is missing', 60);
    const asked = count;
    await phone.page.waitForTimeout(9000);
    assert.equal(count, asked);
    return phone;
  },

  async 'a phone without memory hears so'() {
    const phone = await openWith(page => page.addInitScript(() => {
      const full = new RangeError('WebAssembly.instantiate(): Out of memory: Cannot allocate Wasm memory for new instance');
      WebAssembly.instantiate = () => Promise.reject(full);
    }));
    await reads(phone, 'too little memory', 60);
    return phone;
  },

  // As they are: without words of newer scripts and looks.
  async 'a browser that is too old hears so, once'() {
    let visits = 0;
    const phone = await openWith(async page => {
      await page.addInitScript(() => {
        WebAssembly.validate = () => false;
        WebAssembly.compileStreaming = () => Promise.reject(new WebAssembly.CompileError('exceptions'));
      });
      await page.route(/[.](css|js)$/, async route => {
        const answer = await route.fetch(), text = await answer.text();
        const body = /Saves[.]/.test(route.request().url()) ? 'of the future;' + text : text.replace(/\b(inset: 0|gap: [^;]+|[^;{]+: min[(][^;]+);/g, '');
        return route.fulfill({response: answer, body});
      });
      page.on('request', request => { visits += request.url() == address; });
    });
    await reads(phone, 'This browser is too old');
    await phone.page.waitForTimeout(6000);
    assert.equal(visits, 1);
    return phone;
  },
};

for (const [name, test] of Object.entries(tests)) {
  if (!name.includes(word)) continue;
  const phone = await test();
  await phone.context.close();
  console.log('fine:', name);
}
await Phone.close();
