// Fingers, the mouse, some keys and turns of the phone, for the game. A touch belongs to the picture where it began,
// wherever it goes; a mouse has to be followed over the whole page.
var Touches = (() => {
  const canvas = document.getElementById('canvas');
  const [PRESS, MOVE, RELEASE, CANCEL] = [0, 1, 2, 3];  // as in Event::Kind
  const MOUSE = -1;  // the finger that it stands for
  const KEYS = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Escape'];  // as in engine::Key

  // A touch that ends typing lets the picture move back, and the keyboard go. It still means what it has touched.
  const places = new Map();  // that the picture keeps, by finger
  function tell(kind, finger, event) {
    if (kind == PRESS) places.set(finger, TextField.isOpen() ? Canvas.place() : undefined);
    _touchesTouched(kind, finger, ...Canvas.at(event, places.get(finger)));
    if (kind == RELEASE || kind == CANCEL) places.delete(finger);
  }

  function listenToFingers() {
    const down = new Set();
    ['touchstart', 'touchmove', 'touchend', 'touchcancel'].forEach((name, kind) => canvas.addEventListener(name, event => {
      if (event.cancelable) event.preventDefault();  // no scrolling, zooming or selecting, no mouse that repeats it
      // Some browsers forget to tell that they have taken a finger away.
      const there = new Set(Array.from(event.touches, touch => touch.identifier));
      if (kind == PRESS)
        for (const finger of down)
          if (!there.has(finger)) { down.delete(finger); tell(CANCEL, finger, {pageX: 0, pageY: 0}); }
      for (const touch of event.changedTouches) {
        kind == PRESS || kind == MOVE ? down.add(touch.identifier) : down.delete(touch.identifier);
        tell(kind, touch.identifier, touch);
      }
    }, {passive: false}));
  }

  function listenToMouse() {
    let isHeld = false;
    canvas.addEventListener('mousedown', event => {
      if (event.button != 0) return;
      event.preventDefault();
      isHeld = true;
      tell(PRESS, MOUSE, event);
    });
    addEventListener('mousemove', event => {
      const isLost = isHeld && !(event.buttons & 1);  // let go where nobody could hear it
      if (isLost) isHeld = false;
      tell(isLost ? RELEASE : MOVE, MOUSE, event);
    });
    addEventListener('mouseup', event => {
      if (event.button != 0 || !isHeld) return;
      isHeld = false;
      tell(RELEASE, MOUSE, event);
    });
  }

  // The page itself neither scrolls nor grows by it. Two fingers that spread on a touchpad come as a wheel with Ctrl, or
  // as a gesture.
  function listenToWheel() {
    addEventListener('wheel', event => {
      event.preventDefault();
      if (event.ctrlKey) return;
      const notch = [100, 3, 1][event.deltaMode];  // pixels, lines or pages for the smallest turn of a wheel
      tell(MOVE, MOUSE, event);
      _touchesScrolled(event.deltaX / notch, event.deltaY / notch);
    }, {passive: false});
    addEventListener('gesturestart', event => event.preventDefault());
  }

  function listenToKeys() {
    addEventListener('keydown', event => {
      const key = KEYS.indexOf(event.key);
      if (key < 0 || event.target instanceof HTMLInputElement) return;
      event.preventDefault();
      if (!event.repeat) _touchesKey(key);
    });
  }

  function listenToTurns() {
    const turned = () => _touchesTurned();
    matchMedia('(orientation: portrait)').addEventListener('change', turned);
    addEventListener('orientationchange', turned);  // also from one side to the other
  }

  function listen() {
    listenToFingers();
    listenToTurns();
    listenToMouse();
    listenToWheel();
    listenToKeys();
  }

  return {listen};
})();
