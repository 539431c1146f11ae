// Usage: node links.test.mjs ADDRESS: whatever a messenger makes of a link, the game begins, and `meet` or `with` counts. What it
// means for a word to be the same is the program's to say.
import assert from 'node:assert/strict';
import {Phone} from './Phone.mjs';

const links = {
  '': [], '#part': [], '?fbclid=IwAR0x-_': [], '?utm_source=a&utm_medium=b': [], '?meeting': [], '?data=/tmp': [], '?scene=Nowhere': [],
  '?meet': ['--meet'], '?Meet': ['--meet'], '?meet=Anna7': ['--meet', 'Anna7'], '?meet=J%C3%B6rg.': ['--meet', 'Jörg.'], '?meet=%': ['--meet', '%'],
  '?meet.': ['--meet'], '?MEET=#part': ['--meet'],
  '?meet&fbclid=IwAR0x-_': ['--meet'], '?fbclid=a&meet': ['--meet'], '?meet?igsh=x%3D': ['--meet'],
  '?with=otter&fbclid=a': ['--with', 'otter'], '?with=': ['--with'], '?with=otter?meet=anna': ['--meet', 'anna'], '?meet=--help': ['--meet', 'help'],
};
const phone = await Phone.open('about:blank', {size: [422, 195]});
for (const [link, wanted] of Object.entries(links)) {
  await phone.page.goto('about:blank');
  await phone.page.goto(process.argv[2] + link, {waitUntil: 'commit'});
  await phone.until(() => phone.see(), 30, `${link} begins`);
  if (!link.includes('scene')) assert.deepEqual(await phone.page.evaluate(() => Module.arguments.slice(1)), wanted, link);
}
await Phone.close();
