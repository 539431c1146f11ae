// What the game starts with: ?meet&scene=Menu stands for --meet --scene Menu.
var Module = {
  canvas: document.getElementById('canvas'),
  arguments: [...new URLSearchParams(location.search)].flatMap(([name, value]) => value ? ['--' + name, value] : ['--' + name]),
};
