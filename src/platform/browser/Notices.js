// What stands over the game and around it: sentences when it can't go on, the picture for a phone that is held upright, the
// whole screen. Written in words that old browsers understand, since it also tells them what they lack.
var Notices = (function () {
  var page = document.documentElement;

  // Covers everything, with a sentence and what can be done, which is to begin again where nothing else is given. The first
  // sentence stays until it is taken back.
  var cover;
  function say(text, word, act) {
    if (!document.body) return addEventListener('DOMContentLoaded', function () { say(text, word, act); });
    if (cover) return;
    cover = document.createElement('div');
    cover.id = 'sorry';
    cover.appendChild(document.createElement('p')).textContent = text;
    var button = cover.appendChild(document.createElement('button'));
    button.textContent = word || 'TRY AGAIN';
    button.onclick = act || function () { location.reload(); };
    document.body.appendChild(cover);
  }
  function unsay(text) {
    if (!cover || cover.firstChild.textContent != text) return;
    document.body.removeChild(cover);
    cover = null;
  }

  // The youngest thing that the program needs are exceptions: this is the smallest one that has them.
  function isTooOld() {
    var smallest = [0, 97, 115, 109, 1, 0, 0, 0, 1, 4, 1, 96, 0, 0, 3, 2, 1, 0, 10, 8, 1, 6, 0, 6, 64, 25, 11, 11];
    return !window.WebGL2RenderingContext || !window.WebAssembly || !WebAssembly.validate(new Uint8Array(smallest));
  }
  var isOld = isTooOld();
  if (isOld) say('This browser is too old for the game. Please update it, or open this page in a newer one.');

  var lost = 'The game did not arrive. Is this device still online?';
  var full = 'This device has too little memory left for the game. Please close other pages, and try again.';
  function isPlayable() { return performance.getEntriesByName('playable').length; }
  // What the player waits for doesn't come, or comes again. Once he plays, that is what a loading screen waits for.
  var isMissed = false;
  function miss(isIt) {
    if (isMissed == isIt || isIt && isPlayable() && !Pictures.areAwaited()) return;
    isMissed = isIt;
    if (isMissed) say(lost);
    else unsay(lost);
  }

  // What breaks the program off, or keeps it from beginning. Nobody calls it again then.
  function broken(reason) {
    var wasm = window.WebAssembly || {};
    if (wasm.RuntimeError && reason instanceof wasm.RuntimeError)
      say('The game has stumbled. What you own is safe.');
    else if (!isRenewing && !isMending && !isPlayable()) {
      isMissed = false;  // whatever comes now, the game doesn't begin any more
      say(/memory/i.test(reason.message) ? full : lost);
    }
  }
  addEventListener('error', function (event) {
    // A lost file tells its own element alone. One that can't be read isn't the file: this browser knows all of its words.
    var element = event.target;
    if (element == window ? /SyntaxError/.test(event.message) : element.src || element.rel == 'stylesheet') mend();
    else if (event.error) broken(event.error);
  }, true);
  addEventListener('unhandledrejection', function (event) { if (event.reason) broken(event.reason); });

  // The page begins again by itself, because it lacks something. If it has just done so in vain, it says why it can't go on.
  // In a browser that is too old nothing would change.
  var last = 0, isRenewing = isOld;
  try { last = +sessionStorage.getItem('renewed'); } catch (refused) {}
  var isRenewed = Date.now() - last < 60000;
  function renew(text) {
    if (isRenewing) return;
    if (isRenewed) return text && say(text);
    isRenewing = true;
    try { sessionStorage.setItem('renewed', Date.now()); } catch (refused) { return text && say(text); }
    location.reload();
  }

  // Some of the page's own scripts and looks didn't come. It begins again when all of them can be had.
  var isMending = isOld;
  function mend() {
    if (isMending || isPlayable()) return;
    isMending = true;
    (function ask(pause) {
      var files = [].map.call(document.querySelectorAll('script[src], link[rel=stylesheet]'), function (element) {
        return fetch(element.src || element.href, {cache: 'reload'}).then(function (answer) {
          if (!answer.ok || !/javascript|css/.test(answer.headers.get('Content-Type'))) throw answer.status;
          return answer.text();
        });
      });
      var patience = new Promise(function (done, failed) { setTimeout(failed, 15000); });
      Promise.race([Promise.all(files), patience]).then(function () { renew(lost); }, function () {
        if (pause > 2000) say(lost);
        setTimeout(ask, pause, Math.min(2 * pause, 4000));
      });
    })(500);
  }
  // They are small: if they are not there by now, one of them never comes.
  setTimeout(function () { if (document.readyState == 'loading') mend(); }, 15000);

  // ---- nothing of what a browser does with touches on a text ----

  function isText(target) { return target instanceof HTMLInputElement; }
  ['gesturestart', 'gesturechange', 'touchmove', 'dblclick', 'contextmenu', 'selectstart', 'dragstart'].forEach(function (name) {
    document.addEventListener(name, function (event) {
      if (!isText(event.target) && event.cancelable) event.preventDefault();
    }, {passive: false});
  });

  // ---- whole screen, lying, awake ----

  // A browser allows it only while it handles a touch. Who leaves the whole screen himself is not asked again before he
  // has been away. The answer comes when the screen lies, or never will.
  var isAsked = false, lying;
  function spread() {
    if (isAsked || document.fullscreenElement) return;
    var whole = page.requestFullscreen || page.webkitRequestFullscreen;
    if (!whole) return;  // an iPhone has it for videos alone
    isAsked = true;
    var done = whole.call(page, {navigationUI: 'hide'});
    if (!done) return;
    done = done.then(function () { return screen.orientation.lock('landscape'); });
    done.catch(function () {});
    return done;
  }
  addEventListener('touchend', function (event) { lying = isText(event.target) ? undefined : spread(); }, true);

  function stayAwake() {
    if (document.hidden) isAsked = false;
    else if (navigator.wakeLock) navigator.wakeLock.request('screen').catch(function () {});
  }
  document.addEventListener('visibilitychange', stayAwake);
  stayAwake();

  // ---- upright ----

  addEventListener('DOMContentLoaded', function () {
    document.body.removeChild(document.getElementById('again'));  // from now on this script says what is wrong
    var upright = document.createElement('div');
    upright.id = 'upright';
    upright.innerHTML = '<svg viewBox="-150 -150 300 300" stroke="#2b1a2e" stroke-linejoin="round" stroke-linecap="round">' +
      '<g class="arrow" fill="none"><path d="M96 -118 A150 150 0 0 0 -96 -118" stroke-width="26"/>' +
      '<path d="M96 -118 A150 150 0 0 0 -96 -118" stroke="#f9b934" stroke-width="13"/>' +
      '<path d="M-122 -102 L-72 -100 L-98 -146 Z" fill="#f9b934" stroke-width="7"/></g>' +
      '<g class="phone" stroke-width="8">' +
      '<rect x="-62" y="-112" width="124" height="224" rx="22" fill="#5a4b72"/>' +
      '<path d="M-54 -90 V88" stroke="#9484b0" stroke-width="5"/>' +
      '<rect x="-46" y="-92" width="92" height="184" rx="9" fill="#7fe0e6" stroke-width="6"/>' +
      '<g transform="rotate(90)">' +
      '<path d="M-89 43 V16 Q-50 -4 -10 12 T89 8 V43 Z" fill="#7fb04c" stroke="none"/>' +
      '<path d="M-89 26 Q-40 8 0 26 T89 22 V43 H-89 Z" fill="#c2d968" stroke="none"/>' +
      '<path d="M-66 24 V-14 H-56 V-6 H-48 V-14 H-38 V-6 H-30 V-14 H-20 V24 Z" fill="#e0cfae" stroke-width="5"/>' +
      '<path d="M-43 -14 V-36 L-22 -28 L-43 -21" fill="#2f86ee" stroke-width="5"/>' +
      '<path d="M66 24 V-14 H56 V-6 H48 V-14 H38 V-6 H30 V-14 H20 V24 Z" fill="#e0cfae" stroke-width="5"/>' +
      '<path d="M43 -14 V-36 L22 -28 L43 -21" fill="#e8423c" stroke-width="5"/>' +
      '</g></g></svg><div>Turn your phone<br>to play</div><small>Does it stay upright? Touch here.</small>';
    upright.addEventListener('touchend', function (event) {
      event.preventDefault();  // no mouse that repeats it, on the game
      if (lying) lying.catch(turn);
      else turn();
    });
    document.body.appendChild(upright);
  });

  // A phone whose rotation is locked turns the page only when it is told to. That ends when the phone itself is turned.
  function turn() {
    var held = matchMedia('(orientation: portrait)');
    if (!held.matches) return;
    page.classList.add('turned');
    held.addEventListener('change', function () { page.classList.remove('turned'); }, {once: true});
  }

  // Upright there is no room for the game. It is shown all the same, only smaller, while others wait for this player.
  var portrait, isUpright, isAwaited;
  function holdsUpright(areOthersWaiting) {
    if (!portrait) {
      portrait = matchMedia('(orientation: portrait) and (pointer: coarse)');
      isUpright = portrait.matches;
      portrait.addEventListener('change', function () { isUpright = portrait.matches; });
    }
    if (isAwaited !== areOthersWaiting) page.classList.toggle('awaited', !!(isAwaited = areOthersWaiting));
    return isUpright && !page.classList.contains('turned');
  }

  // A few words for a moment.
  function whisper(text) {
    var words = document.body.appendChild(document.createElement('div'));
    words.className = 'whisper';
    words.textContent = text;
    words.addEventListener('animationend', function () { words.remove(); });
  }

  // What the page itself writes looks like the game's texts.
  function setFont(bytes) {
    new FontFace('game', bytes).load().then(function (font) { document.fonts.add(font); }).catch(function () {});
  }

  return {say: say, unsay: unsay, renew: renew, miss: miss, whisper: whisper, isUpright: holdsUpright, setFont: setFont};
})();
