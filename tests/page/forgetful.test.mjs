// Usage: node forgetful.test.mjs ADDRESS: a guest buys something and goes at once. His browser deletes all that the page has
// stored, and he finds it again; with Chromium, then with the browser of an iPhone.
import {ApplePhone} from './ApplePhone.mjs';
import {Phone} from './Phone.mjs';

const [, , address] = process.argv, elsewhere = address + 'v1/config', seconds = 120;
const small = {size: [568, 320], density: 1};

async function visit(phone, run, go) {
  const gems = number =>
    phone.until(async () => (await phone.see('MoneyTxt'))?.text == number, seconds, `${number} gems are there`);
  // Whoever has learnt everything begins in the menu.
  await phone.until(() => phone.see(), seconds, 'the game begins');
  await run(() => {
    const player = {PlayerName: 'Marigold', Money: 500, Level: 3, IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true};
    FS.writeFile('/player/playerdata', JSON.stringify({SavedPlayerData: player}));
    Saves.changed('/player');
  });
  await new Promise(done => setTimeout(done, 1000));  // until it is kept
  await go(address);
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

  await go(elsewhere);
  await run(() => new Promise(done => {
    localStorage.clear();
    const deleted = indexedDB.deleteDatabase('brakmoor');
    deleted.onsuccess = deleted.onblocked = () => done();
  }));
  await go(address);
  await gems(498);
  await phone.tap('AvatarInfoBtn', seconds);
  await phone.until(async () => (await phone.see('PlayerNameTxt'))?.text == 'Marigold', seconds, 'he has his name');
}

const phone = await Phone.open(address + '?scene=Menu', small);
await visit(phone, code => phone.page.evaluate(code), to => phone.page.goto(to, {waitUntil: 'commit'}));
await Phone.close();
const apple = await ApplePhone.open(address + '?scene=Menu');
await visit(apple, code => apple.run(code), to => apple.go(to));
ApplePhone.close();
process.exit(0);
