// Writes with the machine's fonts what the game's own lacks: any script, and emoji.
var Letters = (() => {
  const canvas = document.createElement('canvas'), pen = canvas.getContext('2d', {willReadFrequently: true});

  // Answers where in the memory it lies: advance, left, top, width, height, then the pixels. Whoever asked frees it.
  function write(run, size) {
    const prepare = () => {
      pen.font = `900 ${size}px sans-serif`;
      pen.fillStyle = '#fff';
    };
    prepare();
    const seen = pen.measureText(run), edge = 2;
    const left = Math.floor(-seen.actualBoundingBoxLeft) - edge, top = Math.ceil(seen.actualBoundingBoxAscent) + edge;
    const most = 4096;  // pixels that every browser has room for
    const width = canvas.width = Math.min(most, Math.ceil(seen.actualBoundingBoxRight) + edge - left);
    const height = canvas.height = Math.min(most, Math.ceil(seen.actualBoundingBoxDescent) + edge + top);
    prepare();  // a new size has made it forget
    pen.fillText(run, -left, top);
    const {data} = pen.getImageData(0, 0, width, height);
    // Some browsers hide from a page what it has painted, behind noise that also lies where nothing was.
    const isHidden = data[3] > 0;
    const at = _malloc(20 + data.length), to = HEAPU8.subarray(at + 20, at + 20 + data.length);
    HEAPF32.set([seen.width, left, top, width, height], at >> 2);
    for (let i = 0; i < data.length; ++i) to[i] = isHidden ? 0 : i % 4 == 3 ? data[i] : data[i] * data[i | 3] / 255;
    return at;
  }

  return {write};
})();
