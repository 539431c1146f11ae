// Starts the game as soon as its program and texts are there.
var Page = (() => {
  if (!self.Notices) setTimeout(() => location.reload(), 2000);  // what sees to all other losses is lost itself

  // What the address says. Messengers write links in their own way and add to them, so only three words count: ?meet looks
  // for a friend, ?meet=WORD for one with the same word; ?with=WORD begins as usual, and every search for a battle with that
  // friend, unless somebody has put ?meet behind it; ?scene=NAME, for tests, begins with that scene.
  const said = word => new RegExp(`[?&;](${word})(?![a-z])(?:=([^?&;]*))?`, 'i').exec(location.search);
  const [, way, friendsWord] = said('meet') ?? said('with') ?? [];
  const scene = /[?&;]scene=([/\w]+)/i.exec(location.search)?.[1];

  function plain(text = '') {
    try { text = decodeURIComponent(text); } catch (broken) {}
    return text.replace(/^-+/, '');  // which would begin an option
  }

  const program = new Arrivals.Arrival('brakmoor.wasm', +'size of brakmoor.wasm');
  // On its way it is compiled.
  async function compile() {
    if (await program.find()) return WebAssembly.compile(await program.whole.arrayBuffer());
    const pieces = new ReadableStream({start(stream) {
      program.take = piece => stream.enqueue(piece);
      program.bring().then(() => stream.close(), error => stream.error(error));
    }});
    return WebAssembly.compileStreaming(new Response(pieces, {headers: {'Content-Type': 'application/wasm'}}));
  }
  const compiled = compile(), arrived = Promise.all([compiled, Files.learn()]);
  arrived.catch(() => Notices.renew(Arrivals.GONE));
  // The packs leave the line to the program, if it still has to come.
  (Arrivals.isKept ? Files.learn() : arrived).then(() => Files.loadPacks(!scene), () => {});

  // Its script runs when it is there, from where the browser keeps it.
  new Arrivals.Arrival('brakmoor.js', +'size of brakmoor.js').bring().then(() => {
    const script = document.createElement('script');
    script.src = 'brakmoor.js';
    script.onload = () => script.remove();  // what is left are those that the page names: see Version.js
    document.body.append(script);
  });

  // Takes a while, so it happens before the program is there. The game finds it again on the canvas, in the size it wants.
  const canvas = document.getElementById('canvas');
  setTimeout(() => {
    const {width, height} = canvas.getBoundingClientRect();
    canvas.width = Math.round(width * devicePixelRatio);
    canvas.height = Math.round(height * devicePixelRatio);
    canvas.addEventListener('webglcontextlost', event => event.preventDefault());  // otherwise it never comes back
    canvas.getContext('webgl2', {alpha: false, stencil: false, antialias: false, depth: true});
  });

  // The bar follows what arrives. It ends at half, where the game's own goes on in the same place.
  const MOST = 0.5;
  const loading = document.getElementById('loading'), bar = document.getElementById('loaded');
  const fill = part => { bar.style.transform = `scaleX(${MOST * part})`; };
  const filling = setInterval(() => {
    const [texts, pictures] = Files.beginnings();
    fill(0.7 * program.part + 0.1 * texts + 0.2 * pictures);  // by what each takes on its way
  }, 100);

  // The first picture is whole, and touches count.
  function giveWay() {
    performance.mark('playable');
    clearInterval(filling);
    fill(1);
    loading.classList.add('over');
    Pictures.giveWay();
    Files.mountSounds();
  }

  // Witness.h says what.
  function letSee() {
    window.game = {see: name => JSON.parse(UTF8ToString(_gameSee(stringToNewUTF8(name || ''))))};
  }

  // Who opens this page again wants to go on with his own game. It may be a phone that has needed the memory meanwhile, and
  // he still finds the same friend.
  function hasMet(word) {
    const own = location.pathname + (word && `?with=${encodeURIComponent(word)}`);
    const forget = () => history.replaceState(history.state, '', own);
    forget();
    addEventListener('popstate', forget);
  }

  const words = [way && `--${way.toLowerCase()}`, way && plain(friendsWord), scene && '--scene', scene].filter(word => word);
  return {words, compiled, MOST, giveWay, letSee, hasMet};
})();

// What emscripten wants to know.
var Module = {
  canvas: document.getElementById('canvas'),
  arguments: Page.words,
  instantiateWasm(imports, done) {
    Page.compiled.then(async module => done(await WebAssembly.instantiate(module, imports), module));
    return {};
  },
  preRun: [() => {
    Module.addRunDependency('files');
    Promise.all([Files, Saves].map(files => files.mount(Module.FS))).then(() => Module.removeRunDependency('files'));
  }],
};
