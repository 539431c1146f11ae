// The place of the game's picture on the page, and its pixels. Notices.js may turn the whole page: the picture's upper edge
// lies at the right of the screen then.
var Canvas = (() => {
  const canvas = document.getElementById('canvas'), safe = document.createElement('div');
  let measured = null;

  const isTurned = () => document.documentElement.matches('.turned:not(.typing)');
  // Where the picture lies on the phone's glass: a keyboard may move the whole page under it.
  function place() {
    const {left, top, width, height} = canvas.getBoundingClientRect(), {offsetLeft, offsetTop} = visualViewport;
    return {left: left - offsetLeft, top: top - offsetTop, width, height, isAcross: isTurned()};
  }
  // From a touch or the mouse to parts of the picture.
  function at({pageX, pageY}, {left, top, width, height, isAcross} = place()) {
    const right = (pageX - visualViewport.pageLeft - left) / width, down = (pageY - visualViewport.pageTop - top) / height;
    return isAcross ? [down, 1 - right] : [right, down];
  }

  // Lies where neither notch nor rounded corners cut something off, and is never turned.
  safe.style.cssText = 'position:fixed;visibility:hidden;pointer-events:none;' +
    ['left', 'top', 'right', 'bottom'].map(side => `${side}:env(safe-area-inset-${side},0px)`).join(';');

  function watch() {
    const changed = () => { measured = null; };
    document.documentElement.append(safe);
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
    const [left, top, right, bottom] =
      [free.left - own.left, free.top - own.top, own.right - free.right, own.bottom - free.bottom].map(lost => Math.max(0, lost));
    const place = isTurned() ? [own.height, own.width, top, right, bottom, left] : [own.width, own.height, left, top, right, bottom];
    return measured = [...place, window.devicePixelRatio || 1];
  }

  function setPixels(width, height) {
    if (canvas.width != width) canvas.width = width;  // even the same one would cost a new picture
    if (canvas.height != height) canvas.height = height;
  }

  return {isTurned, place, at, measure, setPixels};
})();
