// Usage: node saves.test.mjs ADDRESS: what a player was shown as his is there after the page was killed at that moment.
import {strict as assert} from 'node:assert';
import {Phone} from './Phone.mjs';

const [, , address] = process.argv;
const seconds = 120;  // a start may take on a busy machine

const open = async (context, prepare) => {
  const phone = await Phone.open(address + 'v1/config', {size: [568, 320], context});
  if (prepare) await phone.page.addInitScript(prepare);
  await phone.page.goto(address + '?scene=Menu', {waitUntil: 'commit'});
  return phone;
};
const gems = async (phone, number) => {
  await phone.until(async () => (await phone.see('MoneyTxt'))?.text == number, seconds, `${number} gems are there`);
  return number;
};
const buy = async phone => {
  await phone.tap('Shop', seconds);
  let place;
  await phone.until(async () => {  // the shop has come to rest
    await phone.page.waitForTimeout(500);
    const last = place, seen = await phone.see('TOME_OF_GLORY_1');
    return (place = seen?.isTouchable && seen.x) && place == last;
  }, seconds, 'the shop is open');
  await phone.tap('TOME_OF_GLORY_1', seconds);
};

const kill = phone => phone.kill();

// Lets the page stand still for ever after so many frames from the next purchase on, before the browser can show the last
// of them. Tells what it was about to show and has saved.
async function standStill(phone, frames) {
  const dead = phone.page.waitForEvent('console', {predicate: message => message.text().startsWith('STILL'), timeout: 0});
  await phone.page.evaluate(frames => {
    const files = folder => Object.assign({}, ...FS.readdir(folder).filter(name => name[0] != '.').map(name => {
      const path = folder + '/' + name;
      return FS.isDir(FS.stat(path).mode) ? files(path) : {[path]: FS.readFile(path, {encoding: 'utf8'})};
    }));
    const money = () => JSON.parse(FS.readFile('/player/playerdata', {encoding: 'utf8'})).SavedPlayerData.Money;
    const before = money(), next = requestAnimationFrame;
    window.requestAnimationFrame = call => next(time => {
      call(time);
      if (money() == before || frames-- > 0) return;
      queueMicrotask(() => {
        const seen = {shown: game.see('MoneyTxt').text, files: files('/player')};
        console.log('STILL' + JSON.stringify(seen));
        for (;;);
      });
    });
  }, frames);
  return async () => JSON.parse((await dead).text().slice(5));
}

// What the browser has kept.
async function stored(context) {
  const page = await context.newPage();
  await page.goto(address + 'v1/config');
  const files = await page.evaluate(() => new Promise(answer => {
    indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
      const files = {}, decoder = new TextDecoder();
      const store = [...base.objectStoreNames].pop();
      base.transaction(store).objectStore(store).openCursor().onsuccess = ({target: {result: piece}}) => {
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

async function beginRich() {
  const phone = await open(), {context} = phone, player = {Money: 500, Level: 3, IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true};
  const record = JSON.stringify({SavedPlayerData: player});
  await phone.until(() => phone.see(), seconds, 'the game begins');
  // A new player's game writes its own record in its first moments. Ours has to be the last.
  await phone.until(async () => {
    await phone.page.evaluate(record => {
      FS.writeFile('/player/playerdata', record);
      Saves.changed('/player/playerdata');
    }, record);
    await phone.page.waitForTimeout(500);
    return (await stored(context))['/player/playerdata'] == record;
  }, seconds, 'the record is kept');
  await kill(phone);
  return context;
}

const tests = {
  async 'a purchase outlives the page, whole, at any moment'() {
    const context = await beginRich();
    let owned = 500;
    for (const frames of [0, 1, 4, 20]) {
      const phone = await open(context);
      await gems(phone, owned);
      const last = await standStill(phone, frames);
      buy(phone).catch(() => {});
      const {shown, files} = await last();
      await kill(phone);
      assert.deepEqual(await stored(context), files);
      console.log(`  killed ${frames} frames after a purchase for 2 of ${owned} gems, when ${shown} were to be seen`);
      owned -= 2;
    }
    const phone = await open(context);
    await gems(phone, owned);
    await phone.page.close();
  },

  async 'an account from beside the saved games moves in, whole'() {
    const context = await beginRich(), place = '/player/online/account', phone = await open(context);
    let before;
    await phone.until(async () => /"UserId":"\w/.test((before = await stored(context))[place]), seconds, 'he is known');
    await phone.page.evaluate(() => {
      FS.rename('/player/online', '/player-online');
      ['/player/online', '/player-online'].forEach(Saves.changed);
    });
    await phone.until(async () => (await stored(context))['/player-online/account'] == before[place], 10, 'it lies there');
    await kill(phone);
    const next = await open(context);
    await gems(next, 500);
    let after;
    await next.until(async () => (after = await stored(context))[place], 10, 'it has moved');
    await kill(next);
    assert.equal(after[place], before[place]);
    assert.deepEqual(Object.keys(after).filter(path => path.startsWith('/player-online')), []);
  },

  async 'one tab at a time has the game, and another can have it'() {
    const context = await beginRich(), notice = phone => phone.page.getByText('Play here');
    const first = await open(context);
    await gems(first, 500);
    const other = await open(context);
    await notice(other).waitFor({timeout: seconds * 1000});
    assert.equal(await other.see(), null);
    await notice(other).tap();
    await gems(other, 500);
    await notice(first).waitFor({timeout: seconds * 1000});
    await kill(other);
    await first.page.bringToFront();
    await gems(first, 500);
    await first.page.close();
  },

  async 'of three tabs at once one has the game, and the others say so'() {
    const context = await beginRich(), tabs = await Promise.all([open(context), open(context), open(context)]);
    const says = async phone => await phone.page.getByText('Play here').count() ? 'elsewhere' : await phone.see('MoneyTxt') ? 'game' : '';
    await tabs[0].until(async () => (await Promise.all(tabs.map(says))).sort().join(' ') == 'elsewhere elsewhere game', 30);
    for (const {page} of tabs) await page.close();
  },

  async 'without room the last whole state stays, and all is saved once there is room'() {
    const context = await beginRich(), phone = await open(context);
    await gems(phone, 500);
    await phone.page.evaluate(() => {
      window.commit = IDBTransaction.prototype.commit;
      IDBTransaction.prototype.commit = function() { this.abort(); };
    });
    const before = await stored(context);
    await buy(phone);
    await gems(phone, 498);
    assert.deepEqual(await stored(context), before);
    await phone.page.evaluate(() => { IDBTransaction.prototype.commit = window.commit; });
    await phone.until(async () => (await stored(context))['/player/playerdata'] != before['/player/playerdata'], 10, 'all is saved');
    await phone.tap('TOME_OF_GLORY_1');
    await gems(phone, 496);
    await kill(phone);
    await gems(await open(context), 496);
  },

  async 'a damaged file costs no other one, and stays'() {
    const context = await beginRich(), page = await context.newPage();
    await page.goto(address + 'v1/config');
    const damage = (path, value) => page.evaluate(([path, value]) => new Promise(done => {
      indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
        const store = [...base.objectStoreNames].pop(), files = base.transaction(store, 'readwrite');
        files.oncomplete = () => { base.close(); done(); };
        files.objectStore(store).put(value, path + '/000000');
      };
    }), [path, value]);
    const places = path => page.evaluate(path => new Promise(done => {
      indexedDB.open('brakmoor').onsuccess = ({target: {result: base}}) => {
        const stores = [...base.objectStoreNames], found = [], files = base.transaction(stores);
        files.oncomplete = () => { base.close(); done(found); };
        for (const store of stores)
          files.objectStore(store).count(path + '/000000').onsuccess = ({target}) => found.push(target.result);
      };
    }), path);
    await damage('/player/broken', null);  // what Chromium gives for one that it can't read
    let phone = await open(context);
    await gems(phone, 500);
    await buy(phone);
    await gems(phone, 498);
    assert.deepEqual(await places('/player/broken'), [1, 0]);
    await kill(phone);
    // Others fail, and break off whatever was asked with it.
    await damage('/player/unreadable', {time: 0, bytes: 0});
    phone = await open(context, () => {
      const {get} = IDBObjectStore.prototype, fail = files => files.add(0, '/player/unreadable/000000');
      IDBObjectStore.prototype.getAll = function() { return fail(this); };
      IDBObjectStore.prototype.get = function(key) { return key.includes('unreadable') ? fail(this) : get.call(this, key); };
    });
    await gems(phone, 498);
    assert.deepEqual(await places('/player/unreadable'), [0, 1, 0]);
    await kill(phone);
    await gems(await open(context), 498);
  },

  async 'what the browser deletes while he is away comes back with him'() {
    const context = await beginRich(), phone = await open(context);
    await gems(phone, 500);
    await phone.cover(true);
    await phone.tools.send('Storage.clearDataForOrigin', {origin: new URL(address).origin, storageTypes: 'indexeddb'});
    await phone.cover(false);
    await buy(phone);
    await gems(phone, 498);
    await kill(phone);
    await gems(await open(context), 498);
  },

  async 'a browser that fails once is asked again'() {
    const context = await beginRich();
    await gems(await open(context, () => {
      const {open} = IDBFactory.prototype;
      IDBFactory.prototype.open = () => {
        IDBFactory.prototype.open = open;
        throw new DOMException('not now', 'UnknownError');
      };
    }), 500);
  },

  async 'one that never answers says why nothing begins'() {
    const phone = await open(undefined, () => { IDBFactory.prototype.open = () => ({}); });
    await phone.page.getByText('The browser still holds your game').waitFor({timeout: seconds * 1000});
    await phone.page.close();
  },

  async 'where the browser refuses to keep anything he plays'() {
    const phone = await open(undefined, () => {
      const refuse = () => { throw new DOMException('no', 'SecurityError'); };
      IDBFactory.prototype.open = refuse;
      window.BroadcastChannel = class { constructor() { refuse(); } };
    });
    await phone.scene('TutorialGameScene', seconds);
    await phone.page.close();
  },
};

for (const [name, test] of Object.entries(tests)) {
  if (!name.includes(process.argv[3] ?? '')) continue;
  console.log(name);
  await test();
}
await Phone.close();
