// How the player's files lie in the browser's database: in pieces, since Chromium fetches one of more than 60000 bytes later,
// when the page may be gone.
var Pieces = (() => {
  const SIZE = 30000;  // bytes
  const FOLDERS = ['/player', '/player-online'];  // an account that stood in the second moves into the first

  const answer = request => new Promise((done, failed) => {
    request.onsuccess = () => done(request.result);
    request.onerror = event => {
      event.preventDefault();  // else it would break off the whole transaction
      failed(request.error);
    };
  });

  async function ask(base, store, question) {
    const transaction = base.transaction(store), request = question(transaction.objectStore(store));
    transaction.commit?.();
    return answer(request);
  }

  // All that are whole, with their files' paths, and whether there are others.
  async function read(files) {
    const [keys, pieces] = await Promise.all([answer(files.getAllKeys()), answer(files.getAll()).catch(() => [])]);
    // One that the browser can't read would take all others with it.
    if (keys.length != pieces.length)
      pieces.push(...await Promise.all(keys.map(key => answer(files.get(key)).catch(() => {}))));
    const all = keys.map((key, i) => ({...pieces[i], key, path: pathOf(key)}));
    const isSound = ({bytes, path}) => ArrayBuffer.isView(bytes) && FOLDERS.some(folder => path.startsWith(folder + '/'));
    const damaged = new Set(all.filter(piece => !isSound(piece)).map(({path}) => path));
    return {whole: all.filter(({path}) => !damaged.has(path)), isNew: !keys.length, isDamaged: damaged.size > 0};
  }
  const pathOf = key => /^(.+)[/][0-9]{6}$/.exec(key)?.[1] ?? '';

  const put = (files, pieces) => pieces.forEach(({key, time, bytes}) => files.put({time, bytes}, key));
  // The last store has the files; others have damaged ones.
  const storeOf = base => [...base.objectStoreNames].pop();

  // Of a file, or of all in a folder, as they are in the page's memory.
  function collect(FS, path) {
    const found = FS.analyzePath(path).object, content = contentOf(FS, path);
    if (!content) return found ? Object.keys(found.contents).flatMap(name => collect(FS, path + '/' + name)) : [];
    const time = FS.stat(path).mtime.getTime(), pieces = [];
    for (let i = 0; i == 0 || i * SIZE < content.length; ++i)
      pieces.push({time, bytes: content.subarray(i * SIZE, (i + 1) * SIZE), key: path + '/' + String(i).padStart(6, '0')});
    return pieces;
  }
  // What a file holds; nothing when it is a folder or not there.
  function contentOf(FS, path) {
    const found = FS.analyzePath(path).object;
    return found && FS.isFile(found.mode) ? found.contents?.subarray(0, found.usedBytes) ?? new Uint8Array() : null;
  }
  const isLong = (FS, path) => contentOf(FS, path)?.length > 2 * SIZE;

  return {FOLDERS, answer, ask, read, put, storeOf, collect, isLong};
})();
