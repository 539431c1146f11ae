// Usage: node two-phones.mjs ADDRESS. Two phones scan the same code and fight each other to the end. They agree who won.
import {Phone} from './Phone.mjs';

const address = process.argv[2] + '?meet';
const phones = await Promise.all([Phone.open(address), Phone.open(address)]);
await Promise.all(phones.map(phone => phone.scene('GameScene')));

// Only one of them attacks.
const [eager, idle] = phones;
await eager.until(async () => {
  const end = await eager.see('OkBtn');
  if (!end) await eager.drag([0.13 + Math.random() * 0.25, 0.88], [0.3, 0.35 + Math.random() * 0.25], 200);
  return end;
}, 400, 'the battle ends');
await idle.until(() => idle.see('OkBtn'), 10, 'the other one sees the end too');
// Trophies are counted up or down.
const trophies = async phone => parseInt((await phone.see('TrophyTxt'))?.text);
await eager.until(async () => await trophies(eager) > 0, 20, 'who attacked has won');
await idle.until(async () => await trophies(idle) < 0, 20, 'who did not has lost');
for (const phone of phones) if (phone.errors.length) throw new Error(phone.errors.join('\n'));
await Phone.close();
