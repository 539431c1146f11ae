// Whether the player is there. He is away while another page, another application or a dark screen covers this one.
// Browsers tell it in several ways, and some of them only in one.
var Presence = (() => {
  function watch(page) {  // the program's, which wants to know
    let isGone = false;
    const tell = to => {
      if (to != undefined) isGone = to;
      _presenceChanged(page, isGone || document.hidden);
    };
    document.addEventListener('visibilitychange', () => tell());
    document.addEventListener('freeze', () => tell(true));
    document.addEventListener('resume', () => tell(false));
    addEventListener('pagehide', () => tell(true));
    addEventListener('pageshow', () => tell(false));
  }

  return {watch};
})();
