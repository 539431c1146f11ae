// What the game reads. The program and game.texts come first; then packs, by what a new player needs first. Each picture
// and sound can be used as soon as it has arrived, long before its pack is whole. A picture that is wanted now and would
// come late comes by itself.
var Files = (() => {
  const NEAR = 100000;  // bytes that may still come before it
  const SMALL = 300000;  // a pack that is as quick to have as some of its pictures

  class Pack extends Arrivals.Arrival {
    constructor(address, entries) {
      super(address, entries.reduce((sum, entry) => sum + entry.size, 0));
      Object.assign(this, {entries, waiting: []});
    }
    find() { return this.search ||= super.find(); }
    async fetch() {
      if (!await this.find()) await super.fetch();
      if (this.isGone) return;
      this.whole ||= new Blob(this.pieces);
      this.pieces = [];
      this.tell();
    }
    take(piece) {
      super.take(piece);
      this.tell();
    }
    tell() {
      this.waiting = this.waiting.filter(({end, done}) => end > this.received || done());
    }
    // A part of it, as soon as that is there.
    async slice(at, size, type) {
      if (at + size > this.received) await new Promise(done => this.waiting.push({end: at + size, done: () => void done()}));
      if (this.whole) return this.whole.slice(at, at + size, type);
      const parts = [];
      let from = 0;
      for (const piece of this.pieces) {
        const begin = Math.max(at - from, 0), end = Math.min(at + size - from, piece.length);
        if (begin < end) parts.push(piece.subarray(begin, end));
        from += piece.length;
      }
      return new Blob(parts, {type});
    }
  }

  const places = new Map(), decoded = new Map(), folders = new Map(), hurried = new Map();  // by path
  const lanes = Array(4).fill(Promise.resolve());  // a browser has six connections to a service, and the game asks too
  const index = new Arrivals.Arrival('game.texts', +'size of game.texts');
  let FS, texts, packs, known, haveSounds = false, haveScenes = false, canFight = false;

  // Asks what there is, once.
  const learn = () => known ||= (async () => {
    const all = await index.bytes(), head = all.indexOf(10);
    const [first, ...rest] = JSON.parse(new TextDecoder().decode(all.subarray(0, head)));
    texts = {entries: first.entries, bytes: all.subarray(head + 1)};
    packs = rest.map(({file, entries}) => new Pack(file, entries));
    for (const pack of packs) {
      let at = 0;
      for (const {path, size} of pack.entries) {
        places.set(path, {pack, at, size});
        at += size;
      }
    }
  })();

  // The program reads texts and sounds from its own folders. Only silence waits for the sounds.
  async function mount(fileSystem) {
    FS = fileSystem;
    await learn();
    let at = 0;
    for (const {path, size} of texts.entries) write(path, texts.bytes.subarray(at, at += size));
  }
  async function mountSounds() {
    const sounds = [...places.keys()].filter(path => !path.endsWith('.sprites'));
    await Promise.all(sounds.map(async path => write(path, new Uint8Array(await (await slice(path)).arrayBuffer()))));
    haveSounds = true;
  }
  // More than a thousand files: the usual way through their paths would take a slow phone half a second.
  function write(path, bytes) {
    const cut = path.lastIndexOf('/'), name = '/' + path.slice(0, cut);
    if (!folders.has(name)) {
      FS.mkdirTree(name);
      folders.set(name, FS.lookupPath(name).node);
    }
    const folder = folders.get(name), isFile = 0o100444;
    const file = folder.node_ops.mknod(folder, path.slice(cut + 1), isFile, 0);
    file.contents = bytes;
    file.usedBytes = bytes.length;
  }

  async function loadPacks(isSplashFirst) {
    await learn();
    const [splash, first] = packs;
    if (isSplashFirst) decode(splash);
    for (const pack of packs) {
      while (hurried.size) await Arrivals.pause(300);  // the line is theirs
      await pack.load();
      canFight ||= pack == first;  // what else a battle shows is little
      haveScenes ||= pack.address.startsWith('buildings');  // after which come units, cards and the like
    }
    haveScenes = true;
  }
  // What the game shows first is ready when it asks.
  function decode({entries}) {
    for (const {path} of entries.filter(({path}) => path.endsWith('.sprites')))
      decoded.set(path, slice(path, 'image/webp').then(blob => createImageBitmap(blob)).catch(() => {}));
  }
  function slice(path, type) {
    const {pack, at, size} = places.get(path);
    return pack.slice(at, size, type);
  }

  // All of a picture or a part: left, top, width and height. Any wish about colours would let the browser decode on the
  // page's own thread.
  async function picture(path, ...part) {
    const early = await decoded.get(path);
    decoded.delete(path);
    if (early && (!part.length || part[2] == early.width && part[3] == early.height)) return early;
    early?.close();
    return createImageBitmap(await hurry(path) ?? await slice(path, 'image/webp'), ...part);
  }
  // What is wanted now waits for no other pack, and for its own only if most of that is wanted too.
  async function hurry(path) {
    const {pack, at, size} = places.get(path);
    const isWhole = packs.indexOf(pack) < 2 || pack.size < SMALL;
    const isNear = pack.loading && at + size <= pack.received + NEAR;
    if (!isWhole && !isNear && !pack.isUndivided && !await pack.find()) {
      const picture = hurried.get(path) ?? new Arrivals.Arrival(pack.address, size, at);
      hurried.set(path, picture);
      const turn = lanes.shift().then(() => pack.isUndivided || picture.load());
      lanes.push(turn);
      await turn;
      hurried.delete(path);
      if (picture.part == 1) return new Blob(picture.pieces, {type: 'image/webp'});
      pack.isUndivided = true;  // some networks refuse requests for parts
    }
    pack.load();
  }
  // Of a picture or sound that has arrived, from 0 to 1.
  function part(path) {
    if (hurried.has(path)) return hurried.get(path).part;
    const {pack, at, size} = places.get(path) ?? {pack: {received: 1}, at: 0, size: 1};
    return Math.min(pack.received / (at + size), 1);
  }

  // The service doesn't have it, or no longer. After some more questions it is asked for no more.
  const isMissing = path => places.get(path)?.pack.isMissing && part(path) < 1;
  const isGone = path => places.get(path)?.pack.isGone && part(path) < 1;

  // Of game.texts and of what the game shows first, from 0 to 1.
  const beginnings = () => [index.part, packs ? packs[0].part : 0];

  return {learn, beginnings, mount, mountSounds, areThere: () => haveSounds, haveScenes: () => haveScenes, canFight: () => canFight,
    loadPacks, picture, part, isMissing, isGone};
})();
