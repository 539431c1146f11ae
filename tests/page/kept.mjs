// What the browser keeps of a player.
import {Phone} from './Phone.mjs';

const seconds = 120;  // a start may take on a busy machine

// All files with what they hold.
export async function stored(address, context) {
  const page = await context.newPage();
  await page.goto(address + 'v1/config');
  const files = await page.evaluate(() => new Promise(answer => {
    indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
      const files = {}, decoder = new TextDecoder();
      base.transaction('files').objectStore('files').openCursor().onsuccess = ({target: {result: piece}}) => {
        if (!piece) return base.close(), answer(files);
        const path = piece.key.slice(0, piece.key.lastIndexOf('/'));
        files[path] = (files[path] || '') + decoder.decode(piece.value.bytes);
        piece.continue();
      };
    };
  }));
  await page.close();
  return files;
}

// A browser in which somebody has played before, and has 500 gems.
export async function beginRich(address) {
  const phone = await Phone.open(address + '?scene=Menu'), {context} = phone;
  const player = {Money: 500, Level: 3, IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true};
  const record = JSON.stringify({SavedPlayerData: player});
  await phone.until(() => phone.see(), seconds, 'the game begins');
  // A new player's game writes its own record in its first moments. Ours has to be the last.
  await phone.until(async () => {
    await phone.page.evaluate(record => {
      FS.writeFile('/player/playerdata', record);
      Saves.changed('/player/playerdata');
    }, record);
    await phone.page.waitForTimeout(500);
    return (await stored(address, context))['/player/playerdata'] == record;
  }, seconds, 'the record is kept');
  await phone.kill();
  return context;
}
