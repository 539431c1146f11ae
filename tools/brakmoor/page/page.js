// Starts the game as soon as its program and texts are there. ?meet&scene=Menu stands for --meet --scene Menu.
const program = WebAssembly.compileStreaming(fetch('brakmoor.wasm'));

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
    Module.files.load(Module.FS).then(async () => {
      Module.removeRunDependency('texts');
      await program;  // which comes first
      fill(0.8);
      Module.files.loadPacks();
    });
  }],
  // The first picture is whole, and touches count.
  onPlayable() {
    performance.mark('playable');
    fill(1);
    loading.classList.add('over');
  },
};
