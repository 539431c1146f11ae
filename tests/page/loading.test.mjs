// All of the game comes while the first battle begins, and never again: only "/" is asked for at the next visit.
import {Phone} from './Phone.mjs';

const address = process.argv[2];
const isMarked = (phone, name) => phone.page.evaluate(wanted => performance.getEntriesByName(wanted).length > 0, name);
const loaded = phone => phone.page.evaluate(() => performance.getEntriesByType('resource')
  .filter(file => /[.][0-9a-f]{16}[.]/.test(file.name))  // by its content
  .map(({name, encodedBodySize, transferSize, startTime}) =>
    ({name: name.split('/').pop(), size: encodedBodySize, asked: transferSize > 0, begin: startTime})));

const phone = await Phone.open(address, {line: 5});
await phone.until(() => isMarked(phone, 'battle'), 120, 'the first battle');
await phone.until(async () => (await loaded(phone)).some(file => file.name.startsWith('units.')), 120, 'the last pack');
const files = await loaded(phone), all = files.reduce((sum, file) => sum + file.size, 0);
const first = files.filter(file => /^(page|phone|Notices|Saves|Files|brakmoor|game|splash|first|volcano)[.]/.test(file.name));
const needed = first.reduce((sum, file) => sum + file.size, 0);
if (all > 20e6) throw new Error(`the game takes ${all} bytes`);
if (needed > 5e6) throw new Error(`the first battle takes ${needed} bytes`);
const [later, menu] = ['later', 'menu'].map(pack => files.find(file => file.name.startsWith(pack + '.')));
if (menu.begin < later.begin) throw new Error('the first battle waits for pictures of the menu');
if (phone.errors.length) throw new Error(phone.errors.join('\n'));

const again = await Phone.open(address, {context: phone.context});
await phone.page.close();
await again.until(() => isMarked(again, 'playable'), 60, 'the second visit');
const asked = (await loaded(again)).filter(file => file.asked);
if (asked.length) throw new Error(`asked for again: ${asked.map(file => file.name).join(' ')}`);
await Phone.close();
