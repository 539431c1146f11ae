// The player's files in the browser's own database, IndexedDB. They lie in the page's memory while it runs. The page reads
// them while the program is still on its way.
//
// What a frame has changed goes there in one transaction as soon as the frame's work is done, before the browser shows
// its picture: whole or not at all, whatever happens to the page then. A transaction also carries what earlier ones
// have not brought home yet, so that one of them may fail without leaving half a state. Only a folder with a long file in
// it, as the record of a battle is, has a transaction of its own that lasts for some pictures.
//
// One page at a time has the files. A page that nobody looks at lets go of them, since a phone may put such a page to sleep
// for good. When it is looked at again and another one has played meanwhile, it starts anew.
var Saves = (() => {
  const way = navigator.vendor.startsWith('Apple') ? Turns : Versions;  // how pages take turns here
  const {FOLDERS, collect, isLong} = Pieces;
  const AGAIN = 5000;  // milliseconds until the browser is asked once more to keep what it has refused
  const unsaved = new Map();  // path: the number of the first transaction that carries its last change
  let base, number, opening;  // the open database, and the number of this page's turn
  let slow;  // the transaction that carries long files
  let FS;
  let count = 0, isDue = false, isRefused = false, isFull = false, retry;
  let isNew = false;  // nothing was there, so that a new player has begun

  // ---- one page at a time ----

  let pages;
  try { pages = new BroadcastChannel('brakmoor'); } catch (refused) {}  // with no cookies allowed there is none
  let isPlaying = false, isAnswered = false, notice, goOn;
  pages?.addEventListener('message', ({data}) => {
    if (data == 'here') isAnswered = true;
    if (data == 'who plays?' && isPlaying) pages.postMessage('here');
    if (data == 'let go' && isPlaying) {
      try { sessionStorage.setItem('sent away', '1'); } catch (refused) {}
      location.reload();
    }
  });
  // The page that wants the game is busy with its start, and would answer this one too late.
  function isSentAway() {
    try {
      const isIt = sessionStorage.getItem('sent away');
      sessionStorage.removeItem('sent away');
      return isIt;
    } catch (refused) {}
  }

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

  // Behind others that wait for the files too, the browser tells nothing. Nor does it when an earlier page has left it locked.
  async function waitFor(files) {
    const asking = setInterval(async () => await isPlayedElsewhere() && !base && showNotice(), 2000);
    const locked = 'The browser still holds your game from before. Please close this tab, and open the game again.';
    const patience = setTimeout(() => Notices.say(locked), 10000);
    try {
      return await files;
    } finally {
      clearInterval(asking);
      clearTimeout(patience);
      Notices.unsay(locked);
    }
  }

  async function waitForOthers() {
    while ((await isPlayedElsewhere() || notice && document.hidden) && !isPlaying) showNotice();
    isPlaying = true;
    if (!notice) return;
    hideNotice();
    for (let i = 0; i < 5 && await isPlayedElsewhere(); ++i);  // it is letting go
  }

  async function begin(found) {
    const asked = way.last();  // beside the question
    asked.catch(() => {});
    if (isSentAway()) showNotice();
    await waitForOthers();
    const take = async last => way.take((number = await last) + 1, found, showNotice);
    let own = await waitFor(take(asked));
    while (!own) {  // another page was quicker
      isPlaying = false;
      showNotice();
      await waitForOthers();
      own = await waitFor(take(way.last()));
    }
    keep(own);
  }
  function keep(own) {
    hideNotice();
    ({base, number} = own);
    isFull = false;
    // The browser has deleted it, or can't write any more.
    own.base.onclose = () => {
      if (base == own.base) base = undefined;
      tryLater();
    };
    if (unsaved.size) save();
    if (document.hidden) letGo();
  }

  async function comeBack() {
    const own = await waitFor(way.take(number + 1, undefined, showNotice));
    if (!own || own.before && own.before != number) return location.reload();
    if (!own.before) FOLDERS.forEach(changed);  // all was deleted
    keep(own);
  }

  function letGo() {
    if ((isDue || slow || isFull) && base) save();
    if (!isRefused) way.handOn(number, [...unsaved.keys()], path => collect(FS, path));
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
    const found = await Pieces.ask(base, Pieces.storeOf(base), files => files.count()).catch(() => 0);
    if (found) location.reload(); else save();
  }

  function save() {
    isDue = false;
    if (!base) return open();
    if (isNew) return void makeSure();
    const current = ++count, paths = [...unsaved.keys()], folder = path => path.slice(0, path.lastIndexOf('/'));
    slow?.abort();
    slow = undefined;
    const long = document.hidden ? [] : paths.filter(path => isLong(FS, path)).map(folder);
    const [now, later] = [false, true].map(isLater => paths.filter(path => long.includes(folder(path)) == isLater));
    if (now.length) write(current, now);
    if (later.length) write(current, later, true);
  }

  // A slow transaction takes the next piece when the browser has the last one, for all at once would hold up a picture.
  // Whatever is saved meanwhile doesn't wait for it, but breaks it off and begins it anew.
  function write(current, paths, isSlow) {
    const transaction = way.write(base, number);
    if (isSlow) slow = transaction;
    const end = () => {
      if (slow == transaction) slow = undefined;
      transaction.commit?.();
    };
    transaction.oncomplete = () => {
      for (const path of paths) if (unsaved.get(path) <= current) unsaved.delete(path);
      isFull = false;
    };
    transaction.onabort = () => {
      if (transaction.isLate) {
        isRefused = true;  // what it holds is older than what is there
        return location.reload();
      }
      if (slow == transaction) slow = undefined;
      if (!transaction.error && isSlow) return;
      console.warn('The browser has not saved:', transaction.error);
      tryLater();
    };
    try {
      const files = transaction.objectStore(Pieces.storeOf(base)), pieces = [];
      let last;
      for (const path of paths) {
        last = files.delete(IDBKeyRange.bound(path + '/', path + '0'));  // its pieces, or all files in it
        pieces.push(...collect(FS, path));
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
      console.warn('The browser does not open its storage:', error);
      tryLater();
    }).finally(() => { opening = undefined; });
  }

  // A full disk may have room again. By then the database is open, for what is bought next.
  function tryLater() {
    isFull = true;
    clearTimeout(retry);
    retry = setTimeout(() => document.hidden || isRefused || (base ? save() : open()), AGAIN);
  }

  const saved = new Promise(done => {
    let isFound = false;
    const found = all => {
      isFound = true;
      isNew = all.isNew;
      // He has something to lose. Firefox, which has no vendor, would ask him each time.
      if (!isNew && navigator.vendor) navigator.storage?.persist?.();
      done(all.whole);
    };
    const failed = error => {
      if (isFound) return tryLater();  // they can be read, but not yet written
      console.warn('The browser keeps nothing:', error);
      isRefused = true;
      hideNotice();
      done([]);
    };
    // Some fail once, and a new player would begin.
    const again = async error => {
      if (isFound) throw error;
      await new Promise(done => setTimeout(done, 500));
      await begin(found);
    };
    opening = begin(found).catch(again).catch(failed).finally(() => { opening = undefined; });
  });
  async function mount(fileSystem) {
    FS = fileSystem;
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
