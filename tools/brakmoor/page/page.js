// Starts the game as soon as its program and texts are there. ?meet&scene=Menu stands for --meet --scene Menu.
const program = WebAssembly.compileStreaming(fetch('brakmoor.wasm'));

// Takes a while, so it happens before the program is there. The game finds it again on the canvas.
setTimeout(() => Module.canvas.getContext('webgl2', {alpha: false, stencil: false, antialias: false, depth: true}));

// The bar on the page, until the game has its own.
const loading = document.getElementById('loading'), bar = document.getElementById('loaded');
const fill = part => bar.style.transform = `scaleX(${part})`;
requestAnimationFrame(() => fill(0.3));
program.then(() => fill(0.7));

var Module = {
  canvas: document.getElementById('canvas'),
  arguments: [...new URLSearchParams(location.search)].flatMap(([name, value]) => value ? ['--' + name, value] : ['--' + name]),
  files: new Files(),
  instantiateWasm(imports, done) {
    program.then(async module => done(await WebAssembly.instantiate(module, imports), module));
    return {};
  },
  preRun: [() => {
    Module.addRunDependency('texts');
    Module.files.mount(Module.FS).then(() => Module.removeRunDependency('texts'));
  }],
  // The first picture is whole, and touches count.
  onPlayable() {
    performance.mark('playable');
    fill(1);
    loading.classList.add('over');
  },
};
// The packs leave the line to the program. When that doesn't arrive, the page begins anew.
Promise.all([program, Module.files.known])
  .then(() => Module.files.loadPacks(), () => setTimeout(() => location.reload(), 5000));
