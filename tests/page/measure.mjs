// Usage: node measure.mjs ADDRESS: what a phone four times slower than this machine, on a line of 10 Mbit/s, waits for.
import {Line} from './Line.mjs';
import {Phone} from './Phone.mjs';

const address = new URL(process.argv[2]), slower = 4, line = 10;

// How long the frames of a whole battle take. Its picture is small, since no graphics card draws it here.
const phone = await Phone.open(`${address.href}?scene=GameScene`, {slower, size: [422, 195]});
const isFighting = () => phone.page.evaluate(() => performance.getEntriesByName('battle').length);
await phone.until(isFighting, 120, 'the battle begins');
await phone.times();
await phone.until(async () => {
  const end = await phone.see('OkBtn'), upgrade = await phone.see('UpgradeBtn');
  if (upgrade?.isTouchable) await phone.touchAt([upgrade.x, upgrade.y]);
  if (!end) await phone.drag([0.13 + Math.random() * 0.25, 0.88], [0.3, 0.35 + Math.random() * 0.25], 200);
  return end;
}, 400, 'the battle ends');
console.log('frames of the battle', await phone.times());
await phone.context.close();

// Starts. A browser that tells us of every file that comes works longer for it than for the file, so these pages are not
// Playwright's, and the line is our own.
const slow = await Line.open(address, {megabits: line});

const tools = await phone.context.browser().newBrowserCDPSession();
async function visit() {
  const {targetId} = await tools.send('Target.createTarget', {url: 'about:blank'});
  const {sessionId} = await tools.send('Target.attachToTarget', {targetId, flatten: false});
  let count = 0;
  const send = (method, params) => new Promise(done => {
    const id = ++count;
    const hear = ({message}) => {
      const answer = JSON.parse(message);
      if (answer.id != id) return;
      tools.off('Target.receivedMessageFromTarget', hear);
      done(answer.result);
    };
    tools.on('Target.receivedMessageFromTarget', hear);
    tools.send('Target.sendMessageToTarget', {sessionId, message: JSON.stringify({id, method, params})});
  });
  await send('Emulation.setDeviceMetricsOverride', {width: 844, height: 390, deviceScaleFactor: 2, mobile: true});
  await send('Emulation.setCPUThrottlingRate', {rate: slower});
  await send('Page.navigate', {url: slow.address});
  const marks = `JSON.stringify(Object.fromEntries(performance.getEntriesByType('mark').map(mark => [mark.name, Math.round(mark.startTime)])))`;
  for (;;) {
    await new Promise(done => setTimeout(done, 200));
    const seen = JSON.parse((await send('Runtime.evaluate', {expression: marks})).result?.value || '{}');
    if (!seen.battle) continue;
    await new Promise(done => setTimeout(done, 8000));  // the rest arrives
    await tools.send('Target.closeTarget', {targetId});
    return seen;
  }
}
console.log('empty cache', await visit());
for (let i = 0; i < 3; ++i) console.log('full cache', await visit());
await Phone.close();
process.exit();
