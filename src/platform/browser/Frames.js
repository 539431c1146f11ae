// Calls the game for each picture that the browser shows.
var Frames = (() => {
  function begin(page) {
    const next = time => {
      const due = requestAnimationFrame(next);  // at first: it comes, whatever happens in this one
      if (!_framesNext(page, time / 1000)) cancelAnimationFrame(due);
    };
    requestAnimationFrame(next);
  }

  // The program hears of none of this: a mistake in a script that it has called, or what breaks it off.
  function attempt(name, part) {
    try {
      _framesRun(part);
    } catch (error) {
      complain(name, error);
    }
  }
  // What fails again and again, as in every frame, is written the first, 10th, 100th... time.
  const times = new Map();
  function complain(name, error) {
    const what = `failed: ${name}: ${error?.stack || error}`, count = (times.get(what) || 0) + 1;
    times.set(what, count);
    if (Number.isInteger(Math.log10(count))) console.error(what, count > 1 ? `(${count} times)` : '');
  }

  return {begin, attempt};
})();
