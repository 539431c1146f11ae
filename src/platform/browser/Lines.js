// The ways to the online service: requests, and lines that stay open. Each has a number by which the program hears of it.
var Lines = (() => {
  const lines = new Map();

  // Lends the program a copy.
  function hand(bytes, tell) {
    const at = _malloc(bytes.length + 1);
    HEAPU8.set(bytes, at);
    tell(at, bytes.length);
    _free(at);
  }

  // ---- requests ----

  // What is said while the page goes still arrives, if it is short: a browser carries on 64 KB at once.
  let isGoing = false;
  for (const event of ['pagehide', 'pageshow']) addEventListener(event, () => { isGoing = event == 'pagehide'; });
  const carriesOn = body => (isGoing || document.hidden) && body.length < 25000;

  // `longest`: milliseconds that an answer may take.
  function ask(number, method, address, key, ifMatch, body, isFile, longest) {
    // By a clock that stands still while the page is busy: an answer may have come meanwhile.
    const patience = new AbortController();
    const clock = setInterval(() => (longest -= 1000) > 0 || patience.abort(), 1000);
    const asked = {method, cache: 'no-store', signal: patience.signal, headers: {}, keepalive: carriesOn(body)};
    if (key) asked.headers.Authorization = 'Bearer ' + key;
    if (ifMatch) asked.headers['If-Match'] = ifMatch;
    if (method != 'GET') {
      asked.headers['Content-Type'] = isFile ? 'application/octet-stream' : 'application/json';
      asked.body = body;
    }
    const tell = (status, retryAfter, bytes) =>
      hand(bytes, (at, size) => _linesAnswered(number, status, retryAfter, at, size));
    fetch(address, asked)
      .then(async answer => tell(answer.status, +answer.headers.get('Retry-After') || 0, new Uint8Array(await answer.arrayBuffer())))
      .catch(() => tell(0, 0, new Uint8Array()))
      .finally(() => clearInterval(clock));
  }

  // ---- lines that stay open ----

  // Browsers keep the line of a phone in a pocket for a long time. By then its player has lost the battle, and the other
  // one shall hear of it at once: a line that only closes may come back.
  let leaving;
  document.addEventListener('visibilitychange', () => {
    clearTimeout(leaving);
    if (document.hidden) leaving = setTimeout(() => lines.forEach(leave), 7000);
  });
  // Who closes the page or loads it anew can't go on with his battle. From the browser's history he may.
  addEventListener('pagehide', ({persisted}) => persisted || lines.forEach(leave));

  function leave(line) {
    if (line.readyState == 1) line.send('{"op":"leave"}');
    line.close();
  }

  // A browser sets no headers on a WebSocket, so the key goes along as the name of a protocol.
  function open(number, address, key) {
    const line = new WebSocket(new URL(address, location.href).href.replace(/^http/, 'ws'), ['brakmoor', 'key.' + key]);
    line.binaryType = 'arraybuffer';
    lines.set(number, line);
    line.onopen = () => _linesOpened(number);
    line.onmessage = ({data}) =>
      hand(typeof data == 'string' ? new TextEncoder().encode(data) : new Uint8Array(data), (at, size) => _linesHeard(number, at, size));
    line.onclose = () => { lines.delete(number); _linesClosed(number); };
  }
  function send(number, textOrBytes) {
    const line = lines.get(number);
    if (line?.readyState == 1) line.send(textOrBytes);
  }
  const close = number => lines.get(number)?.close();

  return {ask, open, send, close};
})();
