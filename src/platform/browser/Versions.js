// Whose turn it is to have the player's files, by the versions of the browser's database. Each page opens it with a higher
// one than it had, which waits until nobody else has it open. In Apple's browsers a version would lock the player out;
// Turns.js has the same words for them.
var Versions = (() => {
  const NAME = 'brakmoor';

  // The one that a page had last.
  async function last() {
    const request = indexedDB.open(NAME);
    request.onupgradeneeded = () => request.result.createObjectStore('files');
    const base = await Pieces.answer(request), {version} = base;
    base.close();
    return version;
  }

  // The answer is the open database with this version and the one that it had, or nothing when another page was quicker.
  // `found` gets the files when nobody else can have them any more; `held` hears that somebody has.
  async function take(number, found, held) {
    let before, reading;
    const request = indexedDB.open(NAME, number);
    request.onblocked = held;
    request.onupgradeneeded = ({oldVersion}) => {
      before = oldVersion;
      if (!before) request.result.createObjectStore('files');
      // Now: the browser takes its time to write down the new version.
      reading = found && read(request).then(found);
      reading?.catch(() => {});
    };
    const base = await Pieces.answer(request).catch(error => {
      if (error.name != 'VersionError') throw error;
    });
    if (before === undefined) return void base?.close();
    await reading;
    return {base, number, before};
  }
  async function read({result: base, transaction}) {
    const files = transaction.objectStore(Pieces.storeOf(base)), all = await Pieces.read(files);
    if (all.isDamaged) moveOn(base, files, all.whole);
    return all;
  }
  // The damaged ones stay where they are, and so does all that was beside them. From now on the others have a new place.
  function moveOn(base, files, whole) {
    console.warn('Kept damaged files in', files.name);
    Pieces.put(base.createObjectStore('files-' + String(base.objectStoreNames.length + 1).padStart(3, '0')), whole);
  }

  const write = base => base.transaction(Pieces.storeOf(base), 'readwrite', {durability: 'strict'});
  function handOn() {}  // what a page writes in its last moment arrives

  return {last, take, write, handOn};
})();
