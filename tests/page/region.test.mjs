// Two players open the page of one service and meet in the region of another one, which knows that page.
import fs from 'node:fs';
import path from 'node:path';
import {Phone} from './Phone.mjs';
import {Service} from './Service.mjs';

const home = await Service.start(), far = new Service();
fs.symlinkSync(path.join(home.data, 'service.db'), path.join(far.data, 'service.db'));  // they share their players
await far.begin({words: ['--region', 'eu']});
const origin = address => address.slice(0, -1);
home.set(`regions=us=${origin(far.address)}`, `pages=${origin(home.address)}`);  // nobody is left who would play at home
await new Promise(done => setTimeout(done, 6000));  // until the services know it
const phones = await Promise.all([1, 2].map(() => Phone.open(home.address + '?meet', {size: [568, 320]})));
await Promise.all(phones.map(phone => phone.scene('GameScene', 120)));
await Phone.close();
process.exit(0);
