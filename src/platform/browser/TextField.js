// A text field of the page, over the control that wants to have what is typed. The picture keeps its size meanwhile: a
// keyboard that takes half of the window must not make the game smaller, so the picture moves up instead where it would
// hide the field. On a page that Notices.js has turned, the keyboard stays upright, and so does the picture while it is there:
// smaller, at the top.
var TextField = (() => {
  const canvas = document.getElementById('canvas'), field = document.createElement('input');
  let isOpen = false, isComposing = false;
  let spot;  // left, top, width, height and letters of the control, in parts of the picture
  let free = 0;  // height that the keyboard leaves

  Object.assign(field, {type: 'text', autocomplete: 'off', spellcheck: false, enterKeyHint: 'done'});
  field.setAttribute('autocapitalize', 'off');
  field.setAttribute('autocorrect', 'off');
  field.style.cssText = 'position:fixed;margin:0;padding:0;border:0;outline:0;background:none;border-radius:0;' +
    'box-sizing:border-box;user-select:text;-webkit-user-select:text;touch-action:manipulation;font-family:typing';
  field.addEventListener('compositionstart', () => { isComposing = true; });
  field.addEventListener('compositionend', () => { isComposing = false; });
  field.addEventListener('input', () => tell(false, field.value));
  field.addEventListener('keydown', event => {
    if ((event.key == 'Enter' || event.key == 'Escape') && !isComposing) tell(true, '');
  });
  // Still the active one: only the window has lost the focus, as when a code is fetched from another one.
  field.addEventListener('blur', () => isOpen && document.activeElement != field && tell(true, ''));
  window.visualViewport?.addEventListener('resize', follow);
  window.visualViewport?.addEventListener('scroll', follow);
  document.addEventListener('fullscreenchange', () => { free = 0; follow(); });

  function tell(isOver, text) {
    const at = stringToNewUTF8(text);
    _textFieldTyped(isOver, at);
    _free(at);
  }

  // Where the keyboard is put away by the phone's own button, the field keeps the focus.
  function follow() {
    if (!isOpen) return;
    const before = free;
    free = window.visualViewport ? visualViewport.height : innerHeight;
    if (before && free > before * 1.3) return field.blur();
    lay();
  }
  function lay() {
    const [x, y, width, height, size] = spot;
    const own = canvas.getBoundingClientRect(), view = window.visualViewport;
    let end = view ? view.offsetTop + view.height : innerHeight;
    // There the keyboard comes over the page without a word.
    if (document.fullscreenElement && matchMedia('(pointer: coarse)').matches) end = Math.min(end, own.height * 0.42);
    const bottom = canvas.offsetTop + (y + height) * own.height;
    const up = Math.max(0, Math.round(bottom + 8 - end));
    canvas.style.transform = up ? `translateY(${-up}px)` : '';
    Object.assign(field.style, {
      left: own.left + x * own.width + 'px', top: canvas.offsetTop - up + y * own.height + 'px',
      width: width * own.width + 'px', height: height * own.height + 'px',
      lineHeight: height * own.height + 2 + 'px',  // in a lower one browsers cut accents off
      fontSize: Math.max(16, size * own.height) + 'px'});  // Safari zooms to smaller ones
  }

  // `align` is 0 for left, 1 for the middle, 2 for right.
  function open(text, hint, color, align) {
    free = 0;
    const {clientWidth, clientHeight} = canvas, size = Canvas.isTurned() ? clientHeight / clientWidth : 1;
    document.documentElement.classList.add('typing');
    canvas.style.width = clientWidth * size + 'px';
    canvas.style.height = clientHeight * size + 'px';
    field.value = text;
    field.placeholder = hint;
    field.style.color = field.style.caretColor = color;
    field.style.textAlign = ['left', 'center', 'right'][align];
    document.body.append(field);
    isOpen = true;
  }
  function place(...wanted) {
    spot = wanted;
    lay();
  }
  // An iPhone, which alone knows `standalone`, brings its keyboard only for a focus that a touch gives. The field waits
  // for one, since the next touch would change nothing if it had the focus already.
  function focus(isTouched) {
    if (isTouched || navigator.standalone === undefined) field.focus({preventScroll: true});
  }
  // Apple's browsers cut off what is higher than the font says of its letters, as accents of capitals are. Here it says more,
  // above and below, so that the text stays in the middle.
  function setFont(bytes) {
    const font = new DataView(bytes.slice().buffer), tables = {};
    for (let i = 0, at = 12; i < font.getUint16(4); ++i, at += 16)
      tables[String.fromCharCode(...bytes.subarray(at, at + 4))] = font.getUint32(at + 8);
    const heights = tables.hhea + 4, typographic = tables['OS/2'] + 68;
    const more = font.getUint16(typographic + 6) - font.getInt16(heights);  // the highest of all
    for (const at of [heights, typographic]) {
      font.setInt16(at, font.getInt16(at) + more);
      font.setInt16(at + 2, font.getInt16(at + 2) - more);
    }
    new FontFace('typing', font.buffer).load().then(face => document.fonts.add(face)).catch(() => {});
  }
  // False while the player is composing.
  function set(text) {
    if (!isComposing) field.value = text;
    return !isComposing;
  }
  function close() {
    isOpen = false;
    field.blur();
    field.remove();
    canvas.style.transform = canvas.style.width = canvas.style.height = '';
    document.documentElement.classList.remove('typing');
    scrollTo(0, 0);  // an iPhone may have moved the page
  }

  return {isOpen: () => isOpen, open, place, focus, setFont, set, close};
})();
