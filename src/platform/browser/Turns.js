// Whose turn it is to have the player's files, in Apple's browsers. What a page is asking of a database when it goes stays
// behind there until its tab is closed, and reloading doesn't help: one that it was opening counts as open, so that nobody
// gets a higher version of it; one whose version it was raising can't be opened at all; and a transaction that had not been
// told to end holds up all later ones.
//
// So here no version keeps others out. Pages count their turns in a store beside the files, a transaction is told to end as
// soon as it begins, and whoever writes has to find that no later turn has begun. What a page writes in its last moment
// never arrives: the next one gets it by way of `handOn`.
var Turns = (() => {
  const NAME = 'brakmoor', REST = NAME + '-rest';
  const PLACE = NAME + '-place';  // which database has the files; empty while none is known and one has been begun
  const TURNS = 'begun';  // comes before the files' stores, since the last of all is the one that counts
  const STEP = 1e6;  // Older pages raise the version by one. Who comes after one of them goes on to the next million.

  const {answer, ask, put, storeOf} = Pieces;
  function remember(key, value) {
    try { localStorage.setItem(key, value); } catch (error) {}  // there is no room
  }

  // ---- the database ----

  // The browser lists those that are whole. Who went while he made his gets another one, under a name of its own.
  async function find(turn) {
    const place = localStorage.getItem(PLACE);
    if (place) return open(place, turn);
    const whole = (await indexedDB.databases()).filter(({name, version}) => version && name.startsWith(NAME));
    for (const names = whole.map(({name}) => name).sort(); names.length;) {
      const base = await open(names.pop(), turn);
      if (!names.length || await ask(base, storeOf(base), files => files.count())) return base;
      base.close();
    }
    remember(PLACE, '');
    return open(place === null ? NAME : newName(), turn);
  }
  const newName = () => NAME + '-' + Date.now();

  // A new one begins with this turn, and with these pieces of files.
  async function open(name, turn, pieces = []) {
    for (let version = STEP;; version += STEP) {
      const request = indexedDB.open(name, version);
      request.onupgradeneeded = ({oldVersion}) => {
        const base = request.result;
        base.isNew = !oldVersion;
        if (base.isNew) put(base.createObjectStore('files'), pieces);
        if (!base.objectStoreNames.contains(TURNS)) base.createObjectStore(TURNS);
        const turns = request.transaction.objectStore(TURNS);
        turns.clear();
        turns.add(0, oldVersion || turn);
      };
      try {
        return await answer(request);
      } catch (error) {
        if (error.name != 'VersionError') throw error;
      }
    }
  }

  // ---- turns ----

  const lastOf = async base => (await ask(base, TURNS, turns => turns.getAllKeys())).pop();
  async function last() {
    const base = await find(Date.now()), turn = await lastOf(base);
    base.close();
    return turn;
  }

  // As in Versions.js.
  async function take(turn, found) {
    const base = await find(turn - 1);
    if (await lastOf(base) == turn - 1) {
      const transaction = begin(base, turn), files = transaction.objectStore(storeOf(base));
      transaction.objectStore(TURNS).delete(IDBKeyRange.upperBound(turn - 100));
      takeRest(files, turn - 1);
      const reading = found && Pieces.read(files);
      reading?.catch(() => {});  // another page may be quicker
      transaction.commit();
      if (await isDone(transaction)) {
        remember(PLACE, base.name);
        const all = await reading, before = base.isNew ? 0 : turn - 1;
        const own = all?.isDamaged ? await moveOn(base, turn, all.whole) : base;
        found?.(all);
        return {base: own, number: turn, before};
      }
    }
    base.close();
  }
  // A transaction that fails when another page has begun this turn.
  function begin(base, turn) {
    const transaction = base.transaction([storeOf(base), TURNS], 'readwrite', {durability: 'strict'});
    const request = transaction.objectStore(TURNS).add(0, turn);
    request.onerror = () => { transaction.isLate = request.error.name == 'ConstraintError'; };
    return transaction;
  }
  const isDone = transaction => new Promise((done, failed) => {
    transaction.oncomplete = () => done(true);
    transaction.onabort = () => transaction.isLate ? done(false) : failed(transaction.error);
  });

  // A transaction for the page that has this turn.
  function write(base, turn) {
    const transaction = begin(base, turn + 1);
    transaction.objectStore(TURNS).delete(turn + 1);
    return transaction;
  }

  // Damaged files stay where they are, and so does all that was beside them. From now on the others have a new place.
  async function moveOn(base, turn, pieces) {
    console.warn('Kept damaged files in', base.name);
    base.close();
    const fresh = await open(newName(), turn, pieces);
    remember(PLACE, fresh.name);
    return fresh;
  }

  // ---- from a page that goes to the next one ----

  // `collect` gives the pieces of a path.
  function handOn(version, paths, collect) {
    const pieces = paths.flatMap(collect).map(({key, time, bytes}) => ({key, time, text: String.fromCharCode(...bytes)}));
    if (paths.length) remember(REST, JSON.stringify({version, paths, pieces}));
  }
  // Unless another page has had the files since.
  function takeRest(files, turn) {
    let rest;
    try { rest = JSON.parse(localStorage.getItem(REST)); } catch (error) {}
    if (rest?.version != turn) return;
    for (const path of rest.paths) files.delete(IDBKeyRange.bound(path + '/', path + '0'));  // its pieces, or all files in it
    put(files, rest.pieces.map(({key, time, text}) =>
      ({key, time, bytes: Uint8Array.from(text, letter => letter.charCodeAt())})));
  }

  return {last, take, write, handOn};
})();
