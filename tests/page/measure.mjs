// Usage: node measure.mjs ADDRESS: what a phone four times slower than this machine, on a line of 10 Mbit/s, waits for.
import {Phone} from './Phone.mjs';

const slow = {slower: 4, line: 10};
const marks = phone => phone.until(() => phone.page.evaluate(() => {
  const [playable] = performance.getEntriesByName('playable'), [battle] = performance.getEntriesByName('battle');
  return battle && {playable: Math.round(playable.startTime), battle: Math.round(battle.startTime)};
}), 120, 'the first battle begins');

const first = await Phone.open(process.argv[2], slow);
console.log('empty cache', await marks(first));
await first.times();
await first.page.waitForTimeout(30000);
console.log('frames of the battle', await first.times());
await first.page.close();
console.log('full cache', await marks(await Phone.open(process.argv[2], {...slow, context: first.context})));
await Phone.close();
