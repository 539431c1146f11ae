// Usage: node two-phones.mjs ADDRESS SECONDS FOLDER: two phones look for each other and fight.
import {Phone} from './Phone.mjs';
const [, , address, seconds, folder] = process.argv;
const phones = [await Phone.open(address + '?meet'), await Phone.open(address + '?meet')];
for (const phone of phones) await phone.scene('GameScene', 60);
for (let i = 0; i < +seconds / 3; ++i) {
  await phones[0].page.waitForTimeout(3000);
  for (const phone of phones) {
    const card = 0.13 + (i % 5) * 0.063;
    await phone.drag([card, 0.88], [0.33, 0.4 + (i * 37 % 60) / 300]);
  }
}
for (const [i, phone] of phones.entries()) { await phone.picture(`${folder}/phone${i}.png`); console.log(await phone.see(), phone.errors.slice(0, 5), await phone.times()); }
await Phone.close();
