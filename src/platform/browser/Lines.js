// The ways to the online service: requests, and lines that stay open. Each has a number by which the program hears of it.
var Lines = (() => {
  const lines = new Map();

  // ---- requests ----

  // `longest`: milliseconds that an answer may take.
  function ask(number, method, address, key, body, isFile, longest) {
    // By a clock that stands still while the page is busy: an answer may have come meanwhile.
    const patience = new AbortController();
    const clock = setInterval(() => (longest -= 1000) > 0 || patience.abort(), 1000);
    const asked = {method, cache: 'no-store', signal: patience.signal, headers: {}};
    if (key) asked.headers.Authorization = 'Bearer ' + key;
    if (method != 'GET') {
      asked.headers['Content-Type'] = isFile ? 'application/octet-stream' : 'application/json';
      asked.body = body;
    }
    const tell = (status, retryAfter, bytes) => {
      const at = _malloc(bytes.length + 1);
      HEAPU8.set(bytes, at);
      _linesAnswered(number, status, retryAfter, at, bytes.length);
      _free(at);
    };
    fetch(address, asked)
      .then(async answer => tell(answer.status, +answer.headers.get('Retry-After') || 0, new Uint8Array(await answer.arrayBuffer())))
      .catch(() => tell(0, 0, new Uint8Array()))
      .finally(() => clearInterval(clock));
  }

  // ---- lines that stay open ----

  // Browsers keep the line of a phone in a pocket for a long time. By then its player has lost the battle, and the other
  // one shall hear of it.
  let leaving;
  document.addEventListener('visibilitychange', () => {
    clearTimeout(leaving);
    if (document.hidden) leaving = setTimeout(() => lines.forEach(line => line.close()), 7000);
  });

  // A browser sets no headers on a WebSocket, so the key goes along as the name of a protocol.
  function open(number, address, key) {
    const line = new WebSocket(new URL(address, location.href.replace(/^http/, 'ws')), ['brakmoor', 'key.' + key]);
    lines.set(number, line);
    line.onopen = () => _linesOpened(number);
    line.onmessage = ({data}) => {
      const size = lengthBytesUTF8(data), at = _malloc(size + 1);
      stringToUTF8(data, at, size + 1);
      _linesHeard(number, at, size);
      _free(at);
    };
    line.onclose = () => { lines.delete(number); _linesClosed(number); };
  }
  function send(number, text) {
    const line = lines.get(number);
    if (line?.readyState == 1) line.send(text);
  }
  const close = number => lines.get(number)?.close();

  return {ask, open, send, close};
})();
