// The place of the game's picture on the page, and its pixels.
var Canvas = (() => {
  const canvas = document.getElementById('canvas'), safe = document.createElement('div');
  let measured = null;

  // Lies where neither notch nor rounded corners cut something off.
  safe.style.cssText = 'position:fixed;visibility:hidden;pointer-events:none;' +
    ['left', 'top', 'right', 'bottom'].map(side => `${side}:env(safe-area-inset-${side},0px)`).join(';');

  function watch() {
    const changed = () => { measured = null; };
    document.body.append(safe);
    const observer = new ResizeObserver(changed);
    observer.observe(canvas);
    observer.observe(safe);
    for (const event of ['resize', 'orientationchange']) addEventListener(event, changed);
  }
  // Its width and height, what it loses at its left, top, right and lower edge, and how many real pixels one of the page's
  // has. Asking the browser takes time, so it is done only when something has changed.
  function measure() {
    if (measured) return measured;
    if (!safe.isConnected) watch();
    const own = canvas.getBoundingClientRect(), free = safe.getBoundingClientRect();
    return measured = [
      own.width, own.height, Math.max(0, free.left - own.left), Math.max(0, free.top - own.top),
      Math.max(0, own.right - free.right), Math.max(0, own.bottom - free.bottom), window.devicePixelRatio || 1];
  }

  function setPixels(width, height) {
    if (canvas.width != width) canvas.width = width;  // even the same one would cost a new picture
    if (canvas.height != height) canvas.height = height;
  }

  return {measure, setPixels};
})();
