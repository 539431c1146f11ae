// The phone's back button. It closes what the game has open. Where nothing is, or no step is left, it says so, and only the
// next one leaves the page, unless the player has touched the game since.
var Back = (() => {
  // The page lays steps into the browser's history, for the button to take away. Browsers count only those that are laid
  // while the player touches the page, so there are some in store, for dialogs that lie over each other.
  const STEPS = 3;
  const present = () => history.state?.step ?? 0;
  let step = present();

  function listen() {
    addEventListener('touchend', () => {
      while (step < STEPS) history.pushState({step: ++step}, '');
    }, true);
    addEventListener('popstate', () => {
      const before = step;
      step = present();
      if (step >= before || _touchesBack() && step) return;
      const left = step;
      step = 0;
      if (left) history.go(-left);
      Notices.whisper('Once more to leave the game');
    });
  }

  return {listen};
})();
