// Brings pictures on the graphics card, a page of the game's at a time. The browser decodes them beside the game; here
// they are copied, as many in each frame as it has time for.
var Pictures = (() => {
  const orders = new Map();  // by the page's number
  let isMoving = false;
  let awaited = -Infinity;  // when a loading screen last waited for some
  let laid = {frame: -1, time: 0};  // milliseconds that a frame has already given

  // Asks for the pictures of a page: a line a file, with its path and six numbers for each piece.
  function order(page, lines) {
    const files = lines.trimEnd().split('\n').map(line => {
      const words = line.split(' '), path = words[0], numbers = words.slice(1).map(Number);
      const file = {path, bitmap: null, isThere: false, pieces: []};
      for (let i = 0; i < numbers.length; i += 6) file.pieces.push(numbers.slice(i, i + 6));
      // A single one needs no more than itself.
      file.cut = file.pieces.length == 1 ? file.pieces[0].slice(0, 4) : [];
      return file;
    });
    const order = {page, files, there: 0, asked: 0};
    orders.set(page, order);
    ask(order);
  }
  // Some at a time: decoded ones take a lot of memory until they lie on the card.
  function ask(order) {
    for (; order.asked < order.files.length && order.asked < order.there + 12; ++order.asked) {
      const file = order.files[order.asked];
      Files.picture(file.path, ...file.cut)
        .then(bitmap => { if (orders.get(order.page) == order) file.bitmap = bitmap; else bitmap.close(); })
        .catch(error => { console.error(file.path, String(error)); miss(order, file); });
    }
  }
  function miss(order, file) {
    file.isThere = true;
    ++order.there;
  }
  function forget(page) {
    const order = orders.get(page);
    if (!order) return;
    for (const file of order.files) {
      file.bitmap?.close();
      GLctx.deleteTexture(file.whole || null);
    }
    orders.delete(page);
  }

  // Copies what has been decoded since the last time, and tells how much of the page is there, from 0 to 1. The texture
  // is bound; `name` is its number.
  function lay(page, name, width, height, levels, isCovered) {
    const order = orders.get(page), gl = GLctx, texture = GL.textures[name], begin = performance.now();
    if (isCovered) awaited = begin;
    // Milliseconds of a frame. At first nothing moves, on a loading screen little, and where frames are slow for other
    // reasons this must not take a hundred of them.
    const least = !isMoving ? 100 : isCovered ? 15 : 4, pause = begin - (order.last || begin);
    const most = Math.max(least, Math.min(pause / 4, 30));
    // While something moves, all pages of a frame share that time.
    const frame = document.timeline.currentTime, isShared = least == 4 && laid.frame == frame;
    laid = {frame, time: isShared ? laid.time : 0};
    const hasTime = () => laid.time + performance.now() - begin < most;
    order.last = begin;
    if (!order.isBegun) gl.texStorage2D(gl.TEXTURE_2D, levels, gl.RGBA8, width, height);
    order.isBegun = true;
    for (const file of order.files) {
      if (!file.bitmap || !hasTime()) continue;
      // Giving its memory back takes a moment too.
      file.isLaid ||= layFile(file, texture, hasTime);
      if (!file.isLaid) continue;
      if (!hasTime()) break;
      file.bitmap.close();
      file.bitmap = null;
      file.isThere = true;
      ++order.there;
    }
    ask(order);
    laid.time += performance.now() - begin;
    if (order.there == order.files.length) {
      if (levels > 1) gl.generateMipmap(gl.TEXTURE_2D);
      orders.delete(page);
      return 1;
    }
    let part = order.there;
    for (const file of order.files) {
      if (file.isThere) continue;
      // A battle goes on without them.
      if (Files.isGone(file.path)) isCovered || !isMoving ? Notices.renew(Arrivals.GONE) : miss(order, file);
      else if (isCovered && Files.isMissing(file.path)) Version.renewIfOld();
      part += 0.9 * Files.part(file.path);
    }
    return part / order.files.length;
  }
  // False when there was no time for all of it.
  function layFile(file, texture, hasTime) {
    const gl = GLctx;
    if (file.cut.length) return layStrips(file, file.pieces[0][4], file.pieces[0][5], hasTime);
    if (!file.whole) {
      gl.bindTexture(gl.TEXTURE_2D, file.whole = gl.createTexture());
      gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA8, file.bitmap.width, file.bitmap.height);
    }
    gl.bindTexture(gl.TEXTURE_2D, file.whole);
    const isWhole = layStrips(file, 0, 0, hasTime);
    gl.bindTexture(gl.TEXTURE_2D, texture);
    if (!isWhole) return false;
    const before = gl.getParameter(gl.FRAMEBUFFER_BINDING), from = gl.createFramebuffer();
    gl.bindFramebuffer(gl.FRAMEBUFFER, from);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, file.whole, 0);
    for (const [left, top, across, down, x, y] of file.pieces)
      gl.copyTexSubImage2D(gl.TEXTURE_2D, 0, x, y, left, top, across, down);
    gl.bindFramebuffer(gl.FRAMEBUFFER, before);
    gl.deleteFramebuffer(from);
    gl.deleteTexture(file.whole);
    file.whole = null;
    return true;
  }
  // In strips: a browser makes new room for all that it copies at once, which takes longer than copying. But some work
  // through the whole picture for each strip, and the first large one shows whether this browser does.
  let isStripDear;
  function layStrips(file, x, y, hasTime) {
    const gl = GLctx, {width, height} = file.bitmap, strip = Math.ceil(32768 / width);
    file.rows ||= 0;
    const copy = most => {
      const begin = performance.now(), rows = Math.min(most, height - file.rows);
      gl.pixelStorei(gl.UNPACK_SKIP_ROWS, file.rows);
      gl.texSubImage2D(gl.TEXTURE_2D, 0, x, y + file.rows, width, rows, gl.RGBA, gl.UNSIGNED_BYTE, file.bitmap);
      file.rows += rows;
      return performance.now() - begin;
    };
    if (isStripDear === undefined && !file.rows && height > 16 * strip) {
      const quickest = Math.min(copy(strip), copy(strip), copy(strip));
      isStripDear = quickest > copy(height) / 10;
    }
    while (file.rows < height && hasTime()) copy(isStripDear ? height : strip);
    gl.pixelStorei(gl.UNPACK_SKIP_ROWS, 0);
    return file.rows >= height;
  }

  // From now on the player sees something move, and frames must not wait for pictures.
  function giveWay() { isMoving = true; }

  const areAwaited = () => performance.now() - awaited < 1000;

  return {order, areOrdered: page => orders.has(page), lay, forget, giveWay, areAwaited};
})();
