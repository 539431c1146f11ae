// Usage: node forgetful.test.mjs ADDRESS: a guest buys something and goes at once. His browser deletes all that the page has
// stored, and he finds it again; with Chromium, then with the browser of an iPhone.
import {ApplePhone} from './ApplePhone.mjs';
import {Phone} from './Phone.mjs';

const [, , address, only] = process.argv, small = {size: [568, 320]}, seconds = 120;

async function visit(phone) {
  const gems = number =>
    phone.until(async () => (await phone.see('MoneyTxt'))?.text == number, seconds, `${number} gems are there`);
  await phone.teach({PlayerName: 'Marigold', Money: 500, Level: 3});
  await phone.go(address);
  await gems(500);
  await phone.tap('Shop', seconds);
  let place;
  await phone.until(async () => {  // the shop has come to rest
    const last = place, seen = await phone.see('TOME_OF_GLORY_1');
    await new Promise(done => setTimeout(done, 500));
    return (place = seen?.isTouchable && seen.x) && place == last;
  }, seconds, 'the shop is open');
  await phone.tap('TOME_OF_GLORY_1');
  await gems(498);

  await phone.go(address + 'v1/config');
  await phone.run(() => new Promise(done => {
    localStorage.clear();
    const deleted = indexedDB.deleteDatabase('brakmoor');
    deleted.onsuccess = deleted.onblocked = () => done();
  }));
  await phone.go(address);
  await gems(498);
  await phone.tap('AvatarInfoBtn', seconds);
  await phone.until(async () => (await phone.see('PlayerNameTxt'))?.text == 'Marigold', seconds, 'he has his name');
}

if (only != 'apple') await visit(await Phone.open(address + '?scene=Menu', small));
await Phone.close();
await visit(await ApplePhone.open(address + '?scene=Menu', small));
ApplePhone.close();
process.exit(0);
