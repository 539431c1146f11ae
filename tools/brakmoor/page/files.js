// What the game reads. The program and game.texts come first; then packs, by what a new player needs first. Each picture
// and sound can be used as soon as it has arrived, long before its pack is whole.
class Pack {
  constructor(address, entries) {
    Object.assign(this, {address, entries, chunks: [], received: 0, waiting: []});
    this.size = entries.reduce((sum, entry) => sum + entry.size, 0);
  }
  load() { return this.loading ||= this.fetch(); }
  async fetch() {
    for (let pause = 500; this.received < this.size; pause = Math.min(pause * 2, 8000)) {
      try {
        // A line that broke goes on where it was.
        const answer = await fetch(this.address, this.received ? {headers: {Range: `bytes=${this.received}-`}} : {});
        if (!answer.ok) throw new Error(`${this.address}: ${answer.status}`);
        if (!this.isWanted) {  // the browser keeps it without asking the page for time
          this.whole = await answer.blob();
          this.received = this.size;
          return this.tell();
        }
        let known = answer.status == 206 ? 0 : this.received;
        const reader = answer.body.getReader();
        for (let next; !(next = await reader.read()).done;) {
          const piece = next.value.subarray(Math.min(known, next.value.length));
          known -= next.value.length - piece.length;
          if (piece.length) this.take(piece);
        }
      } catch (error) {
        console.warn(String(error));
        await new Promise(done => setTimeout(done, pause));
      }
    }
    this.whole = new Blob(this.chunks);
    this.chunks = [];
  }
  take(piece) {
    this.chunks.push(piece);
    this.received += piece.length;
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
    for (const chunk of this.chunks) {
      const begin = Math.max(at - from, 0), end = Math.min(at + size - from, chunk.length);
      if (begin < end) parts.push(chunk.subarray(begin, end));
      from += chunk.length;
    }
    return new Blob(parts, {type});
  }
}

class Files {
  places = new Map();
  known = this.learn();

  async learn() {
    const all = new Uint8Array(await (await fetch('game.texts')).arrayBuffer()), head = all.indexOf(10);
    const [texts, ...packs] = JSON.parse(new TextDecoder().decode(all.subarray(0, head)));
    this.texts = {entries: texts.entries, bytes: all.subarray(head + 1)};
    this.packs = packs.map(({file, entries}) => new Pack(file, entries));
    for (const pack of this.packs) {
      let at = 0;
      for (const {path, size} of pack.entries) {
        this.places.set(path, {pack, at, size});
        at += size;
      }
    }
  }
  // The program reads texts and sounds from its own folders.
  async mount(FS) {
    await this.known;
    const folders = new Set();
    const write = (path, bytes) => {
      const folder = '/' + path.slice(0, path.lastIndexOf('/'));
      if (!folders.has(folder)) FS.mkdirTree(folder);
      folders.add(folder);
      FS.createDataFile(folder, path.slice(folder.length), bytes, true, false, true);
    };
    let at = 0;
    for (const {path, size} of this.texts.entries) write(path, this.texts.bytes.subarray(at, at += size));
    const sounds = [...this.places.keys()].filter(path => !path.endsWith('.sprites'));
    Promise.all(sounds.map(async path => write(path, new Uint8Array(await (await this.slice(path)).arrayBuffer()))))
      .then(() => this.areThere = true);
  }
  async loadPacks() {
    await this.known;
    this.packs[0].isWanted = true;
    for (const pack of this.packs) await pack.load();
  }
  slice(path, type) {
    const {pack, at, size} = this.places.get(path);
    return pack.slice(at, size, type);
  }

  // ---- for the game ----
  async picture(path) {
    const {pack} = this.places.get(path);
    pack.isWanted = true;
    pack.load();  // before its turn: what is wanted now waits for no other pack
    return this.slice(path, 'image/webp');
  }
  part(path) {  // of a picture or sound that has arrived, from 0 to 1
    const {pack, at, size} = this.places.get(path) ?? {pack: {received: 1}, at: 0, size: 1};
    return Math.min(pack.received / (at + size), 1);
  }
}
