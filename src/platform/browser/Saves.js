// The player's files in the browser's own database, IndexedDB. They lie in the page's memory while it runs. The page reads
// them while the program is still on its way.
//
// What a frame has changed goes there in one transaction as soon as the frame's work is done, before the browser shows
// its picture: whole or not at all, whatever happens to the page then. A transaction also carries what earlier ones
// have not brought home yet, so that one of them may fail without leaving half a state. Only a folder with a long file in
// it, as the record of a battle is, has a transaction of its own that lasts for some pictures.
//
// One page at a time has the files, and the browser sees to that: each opens the database with a higher version than it
// had, which waits until nobody else has it open. A page that nobody looks at lets go of it, since a phone may put such
// a page to sleep for good. When it is looked at again and another one has played meanwhile, it starts anew. In Apple's
// browsers a version would lock the player out; Turns.js says why, and what takes its place.
var Saves = (() => {
  const NAME = 'brakmoor', FOLDERS = ['/player', '/player-online'];  // an account that stood in the second moves into the first
  let store = 'files';
  const PIECE = 30000;  // bytes; Chromium fetches one of more than 60000 later, when the page may be gone
  const unsaved = new Map();  // path: the number of the first transaction that carries its last change
  let base, version, opening;  // the open database, and its version or, in Apple's browsers, the turn
  let slow;  // the transaction that carries long files
  let FS;
  let count = 0, isDue = false, isRefused = false, isFull = false;
  let isNew = false;  // nothing was there, so that a new player has begun
  let undamaged;  // in Apple's browsers, the pieces that have to move away from damaged ones

  const isApple = navigator.vendor.startsWith('Apple'), {answer} = Turns;

  // ---- one page at a time ----

  const pages = self.BroadcastChannel && new BroadcastChannel(NAME);
  let isPlaying = false, isAnswered = false, notice, goOn;
  pages?.addEventListener('message', ({data}) => {
    if (data == 'here') isAnswered = true;
    if (data == 'who plays?' && isPlaying) pages.postMessage('here');
    if (data == 'let go' && isPlaying) location.reload();
  });

  async function isPlayedElsewhere() {
    isAnswered = false;
    pages?.postMessage('who plays?');
    // A page that loads a scene answers late. Who has heard of one can wait; the first question delays the start.
    await new Promise(done => setTimeout(goOn = done, notice ? 3000 : 200));
    return isAnswered;
  }

  function showNotice() {
    if (notice) return;
    notice = 'Brakmoor is open in another tab.';
    Notices.say(notice, 'PLAY HERE', () => {
      isPlaying = true;
      pages?.postMessage('let go');
      goOn();
    });
  }
  function hideNotice() {
    Notices.unsay(notice);
    notice = undefined;
  }

  // Opens the database with this version, as soon as nobody else has it open. The answer is the version that it had,
  // or nothing when another page was quicker. Before it, `use` gets the files: the browser takes its time to write down
  // the new version.
  async function take(next, use) {
    if (isApple) return takeTurn(next, use);
    let before;
    const request = indexedDB.open(NAME, next);
    request.onblocked = showNotice;
    request.onupgradeneeded = event => {
      before = event.oldVersion;
      if (!before) request.result.createObjectStore(store);
      store = [...request.result.objectStoreNames].pop();
      use?.(request.transaction.objectStore(store));
    };
    const opened = await answer(request).catch(error => {
      if (error.name != 'VersionError') throw error;
    });
    if (before === undefined) return opened?.close();
    keep(opened, next);
    return before;
  }
  async function takeTurn(next, use) {
    undamaged = undefined;
    const opened = await Turns.take(next, use);
    if (opened) keep(undamaged ? await Turns.moveOn(opened, next, undamaged) : opened, next);
    return opened && (opened.isNew ? 0 : next - 1);
  }
  function keep(opened, next) {
    hideNotice();
    base = opened;
    store = [...base.objectStoreNames].pop();
    version = next;
    base.onclose = () => { base = undefined; };  // the browser has deleted it
  }

  // Behind others that wait for the files too, the browser tells nothing. Nor does it when an earlier page has left it locked.
  async function waitFor(files) {
    const asking = setInterval(async () => await isPlayedElsewhere() && !base && showNotice(), 2000);
    const locked = 'The browser still holds your game from before. Please close this tab, and open the game again.';
    const patience = isApple && setTimeout(() => Notices.say(locked), 10000);
    try {
      return await files;
    } finally {
      clearInterval(asking);
      clearTimeout(patience);
      Notices.unsay(locked);
    }
  }

  async function findVersion() {
    if (isApple) return Turns.last();
    const request = indexedDB.open(NAME);
    request.onupgradeneeded = () => request.result.createObjectStore(store);
    const found = await answer(request);
    found.close();
    return found.version;
  }

  async function waitForOthers() {
    while ((await isPlayedElsewhere() || notice && document.hidden) && !isPlaying) showNotice();
    isPlaying = true;
    if (!isApple || !notice) return;
    hideNotice();
    for (let i = 0; i < 5 && await isPlayedElsewhere(); ++i);  // it is letting go
  }

  async function begin(use) {
    const first = findVersion();  // beside the question
    first.catch(() => {});
    await waitForOthers();
    await waitFor(first.then(found => take(found + 1, use)));
    while (!base) {
      if (isApple) {  // where nothing holds this page up
        isPlaying = false;
        showNotice();
        await waitForOthers();
      }
      await waitFor(findVersion().then(found => take(found + 1, use)));
    }
    if (unsaved.size) save();
    if (document.hidden) letGo();
  }

  async function read(files) {
    const [keys, pieces] = await Promise.all([answer(files.getAllKeys()), answer(files.getAll()).catch(() => [])]);
    if (keys.length) navigator.storage?.persist?.();  // he has something to lose
    // One that the browser can't read would take all others with it.
    if (keys.length != pieces.length)
      pieces.push(...await Promise.all(keys.map(key => answer(files.get(key)).catch(() => {}))));
    const all = keys.map((key, i) => ({...pieces[i], key, path: pathOf(key)}));
    const isSound = ({bytes, path}) => ArrayBuffer.isView(bytes) && FOLDERS.some(folder => path.startsWith(folder + '/'));
    const damaged = new Set(all.filter(piece => !isSound(piece)).map(({path}) => path));
    const whole = all.filter(({path}) => !damaged.has(path));
    if (damaged.size && isApple) undamaged = whole;
    else if (damaged.size) moveOn(files, whole);
    isNew = !keys.length;
    return whole;
  }
  const pathOf = key => /^(.+)[/][0-9]{6}$/.exec(key)?.[1] ?? '';
  // The damaged ones stay where they are, and so does all that was beside them. From now on the others have a new place.
  function moveOn(files, whole) {
    const base = files.transaction.db;
    store = 'files-' + String(base.objectStoreNames.length + 1).padStart(3, '0');
    console.warn('Kept damaged files in', files.name);
    const fresh = base.createObjectStore(store);
    for (const {key, time, bytes} of whole) fresh.put({time, bytes}, key);
  }

  async function comeBack() {
    const last = version, before = await waitFor(take(version + 1));
    if (before === 0) FOLDERS.forEach(changed);  // all was deleted
    else if (before !== last) return location.reload();
    if (unsaved.size) save();
    if (document.hidden) letGo();
  }

  function letGo() {
    if ((isDue || slow || isFull) && base) save();
    if (isApple && unsaved.size && !isRefused) {
      const pieces = [];
      for (const path of unsaved.keys()) collect(pieces, path);
      Turns.handOn(version, [...unsaved.keys()], pieces);
    }
    base?.close();  // when its transactions are done
    base = undefined;
  }

  // ---- files ----

  function changed(path) {
    if (isRefused || !FOLDERS.some(folder => (path + '/').startsWith(folder + '/'))) return;
    unsaved.set(path, count + 1);
    if (!isDue) queueMicrotask(() => isDue && save());
    isDue = true;
  }

  // Should somebody have played here after all, the page begins again with him.
  async function makeSure() {
    isNew = false;
    const found = await Turns.ask(base, store, files => files.count()).catch(() => 0);
    if (found) location.reload(); else save();
  }

  function save() {
    isDue = false;
    if (!base) return open();
    if (isNew) return void makeSure();
    const number = ++count, paths = [...unsaved.keys()], folder = path => path.slice(0, path.lastIndexOf('/'));
    slow?.abort();
    slow = undefined;
    const long = document.hidden ? [] : paths.filter(path => contentOf(path)?.length > 2 * PIECE).map(folder);
    const [now, later] = [false, true].map(isLong => paths.filter(path => long.includes(folder(path)) == isLong));
    if (now.length) write(number, now);
    if (later.length) write(number, later, true);
  }

  // A slow transaction takes the next piece when the browser has the last one, for all at once would hold up a picture.
  // Whatever is saved meanwhile doesn't wait for it, but breaks it off and begins it anew.
  function write(number, paths, isSlow) {
    const transaction = isApple ? Turns.write(base, version) : base.transaction(store, 'readwrite', {durability: 'strict'});
    if (isSlow) slow = transaction;
    const end = () => {
      if (slow == transaction) slow = undefined;
      transaction.commit?.();
    };
    transaction.oncomplete = () => {
      for (const path of paths) if (unsaved.get(path) <= number) unsaved.delete(path);
      isFull = false;
    };
    transaction.onabort = () => {
      if (transaction.isLate) {
        isRefused = true;  // what it holds is older than what is there
        return location.reload();
      }
      if (slow == transaction) slow = undefined;
      if (!transaction.error && isSlow) return;
      isFull = true;  // the next change tries again
      console.warn('The browser has not saved:', transaction.error);
    };
    try {
      const files = transaction.objectStore(store), pieces = [];
      let last;
      for (const path of paths) {
        last = files.delete(IDBKeyRange.bound(path + '/', path + '0'));  // its pieces, or all files in it
        collect(pieces, path);
      }
      const put = ({key, time, bytes}) => files.put({time, bytes: bytes.slice()}, key);
      const goOn = () => {
        if (slow != transaction) return;  // broken off a moment ago
        if (pieces.length) put(pieces.shift()).onsuccess = goOn;
        else end();
      };
      if (isSlow) return void (last.onsuccess = goOn);
      pieces.forEach(put);
      end();
    } catch (error) {
      transaction.abort();  // else what it has so far would be kept
      throw error;
    }
  }

  function open() {
    opening ||= comeBack().catch(error => {
      isFull = true;
      console.warn('The browser does not open its storage:', error);
    }).finally(() => { opening = undefined; });
  }

  // What a file holds; nothing when it is a folder or not there.
  function contentOf(path) {
    const found = FS.analyzePath(path).object;
    return found && FS.isFile(found.mode) ? found.contents?.subarray(0, found.usedBytes) ?? new Uint8Array() : null;
  }
  function collect(pieces, path) {
    const found = FS.analyzePath(path).object, content = contentOf(path);
    if (!content) return found && Object.keys(found.contents).forEach(name => collect(pieces, path + '/' + name));
    const time = FS.stat(path).mtime.getTime();
    for (let i = 0; i == 0 || i * PIECE < content.length; ++i)
      pieces.push({time, bytes: content.subarray(i * PIECE, (i + 1) * PIECE), key: path + '/' + String(i).padStart(6, '0')});
  }

  const saved = new Promise(done => {
    let found;
    const use = files => {
      found = read(files);
      if (isApple) found.catch(() => {});  // another page may be quicker
      else done(found);
    };
    opening = begin(use).then(() => done(found)).catch(error => {
      isRefused = true;
      console.warn('The browser keeps nothing:', error);
      hideNotice();
      done(found?.catch(() => []) ?? []);
    }).finally(() => { opening = undefined; });
  });
  async function mount(fileSystem) {
    FS = fileSystem;
    if (isApple) await opening;  // beside the game it could take seconds
    for (const {path, time, bytes} of await saved) {
      FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
      FS.writeFile(path, bytes, {flags: 'a'});
      FS.utime(path, time, time);
    }
    // At the window, which hears of it after the game has saved.
    addEventListener('visibilitychange', () => document.hidden ? letGo() : isRefused || base || open());
  }

  return {mount, changed, areKept: () => !isRefused && !isFull};
})();
