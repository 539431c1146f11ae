// Usage: node measure.mjs ADDRESS: what a phone four times slower than this machine, on a line of 10 Mbit/s, waits for, and
// what its page works for the frames of a whole battle. The battle's picture is small, since there is no graphics card here.
import {Phone} from './Phone.mjs';

const slow = {slower: 4, line: 10};
const marks = phone => phone.until(() => phone.page.evaluate(() => {
  const [playable] = performance.getEntriesByName('playable'), [battle] = performance.getEntriesByName('battle');
  return battle && {playable: Math.round(playable.startTime), battle: Math.round(battle.startTime)};
}), 120, 'the first battle begins');

const first = await Phone.open(process.argv[2], slow);
console.log('empty cache', await marks(first));
await first.page.close();
console.log('full cache', await marks(await Phone.open(process.argv[2], {...slow, context: first.context})));
await Phone.close();

const fighter = await Phone.open(process.argv[2] + '?scene=GameScene', {slower: 4, size: [422, 195], density: 1});
await marks(fighter);
await fighter.times();
await fighter.until(async () => {
  const end = await fighter.see('OkBtn'), upgrade = await fighter.see('UpgradeBtn');
  if (upgrade?.isTouchable) await fighter.touchAt([upgrade.x, upgrade.y]);
  if (!end) await fighter.drag([0.13 + Math.random() * 0.25, 0.88], [0.3, 0.35 + Math.random() * 0.25], 200);
  return end;
}, 400, 'the battle ends');
console.log('frames of a battle', await fighter.times());
await Phone.close();
