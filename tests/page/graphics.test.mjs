// Usage: node graphics.test.mjs ADDRESS: a phone takes its graphics card away in the middle of a battle, and gives it back.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

const address = process.argv[2] ?? 'http://127.0.0.1:7780/';
const phone = await Phone.open(`${address}?scene=GameScene`, {size: [422, 195]});
await phone.until(async () => (await phone.see('StickerChatBtn'))?.isTouchable, 60, 'the battle');
await phone.page.waitForTimeout(5000);

// How much two pictures differ, from 0 to 1; made small, so that a step of a soldier hardly counts.
const paper = await (await phone.context.browser().newContext()).newPage();  // what the game's own page may load is limited
const difference = (one, other) => paper.evaluate(async pictures => {
  const pixels = await Promise.all(pictures.map(async picture => {
    const image = await createImageBitmap(await (await fetch(picture)).blob(), {resizeWidth: 84, resizeHeight: 39, resizeQuality: 'high'});
    const paper = new OffscreenCanvas(84, 39).getContext('2d');
    paper.drawImage(image, 0, 0);
    return paper.getImageData(0, 0, 84, 39).data;
  }));
  return pixels[0].reduce((sum, value, i) => sum + Math.abs(value - pixels[1][i]), 0) / pixels[0].length / 255;
}, [one, other].map(picture => 'data:image/png;base64,' + picture.toString('base64')));

const shot = () => phone.page.locator('#canvas').screenshot();
// Ends when the game has heard of it, since it listens for longer.
const card = call => phone.page.evaluate(wanted => new Promise(done => {
  const canvas = document.getElementById('canvas');
  window.card ||= canvas.getContext('webgl2').getExtension('WEBGL_lose_context');
  canvas.addEventListener(wanted == 'loseContext' ? 'webglcontextlost' : 'webglcontextrestored', () => done(), {once: true});
  window.card[wanted]();
}), call);

const button = await phone.see('StickerChatBtn');
for (const where of ['in sight', 'while away']) {
  const before = await shot();
  if (where == 'while away') await phone.cover(true);
  await card('loseContext');
  const time = await phone.clock();
  await phone.page.waitForTimeout(1500);
  assert.ok(await difference(before, await shot()) > 0.1, 'the picture is gone');
  assert.equal(await phone.clock(), time, 'nobody fights unseen');
  if (where == 'in sight') await phone.touchAt([button.x, button.y]);
  await card('restoreContext');
  if (where == 'while away') await phone.cover(false);
  await phone.until(async () => await difference(before, await shot()) < 0.05, 30, `the same picture ${where}`);
  await phone.until(async () => await phone.clock() != time, 30, 'the battle goes on');
  await phone.page.waitForTimeout(500);
  assert.ok(!(await phone.see('StickerGroupPnl'))?.isTouchable, 'a touch on what could not be seen counts for nothing');
  console.log('fine:', where);
}
// A phone may also keep it.
const notice = phone.page.getByText('this device doesn\'t give it back');
await card('loseContext');
await notice.waitFor({timeout: 20000});
await card('restoreContext');
await notice.waitFor({state: 'detached'});
const time = await phone.clock();
await phone.until(async () => await phone.clock() != time, 30, 'the battle goes on after all');
// A battle that is the first scene of all begins before its music has arrived.
await phone.context.close();

// It can also be gone before the game has begun.
const late = await Phone.open('about:blank', {size: [422, 195]});
await late.page.addInitScript(() => {
  const {getContext} = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function(...words) {
    const context = getContext.apply(this, words), card = context?.getExtension?.('WEBGL_lose_context');
    if (card) HTMLCanvasElement.prototype.getContext = getContext;
    card?.loseContext();
    window.giveBack ||= () => card.restoreContext();
    return context;
  };
});
await late.go(address);
await late.until(() => late.see(), 60, 'the game has begun without a picture');
await late.run(() => giveBack());
await late.scene('TutorialGameScene');
assert.deepEqual(late.errors, []);
assert.deepEqual(phone.errors.filter(error => !error.startsWith('There is no sound')), []);
await Phone.close();
