// Visits to somebody elsewhere who vouches for the player. His page stands in a window of its own and sends the player on
// to signed-in.html, which tells what he has brought.
var SignIn = (() => {
  const visits = new Map();  // how each is ended, with the code that it brought
  const ELSEWHERE = 'Your account lies on a page of its own.';

  function begin(number, page, verifier, nonce, state) {
    const redirect = location.origin + '/signed-in.html';
    const way = new BroadcastChannel('signed-in');
    const end = code => {
      if (!visits.delete(number)) return;
      way.close();
      clearInterval(watch);
      Notices.unsay(ELSEWHERE);
      const texts = [code, redirect].map(text => stringToNewUTF8(text));
      _signInEnded(number, ...texts);
      texts.forEach(text => _free(text));
    };
    visits.set(number, end);
    // Who is back here without an answer, and has closed that page, doesn't want to sign in. While he is there it may say
    // that it is closed, because its browser has cut it off from this one.
    let other, waited = 0, back = 0;
    const watch = setInterval(() => {
      back = other?.closed && !document.hidden && document.hasFocus() ? back + 1 : 0;
      if (back == 3 || ++waited == 120) end('');
    }, 1000);
    // Whoever doesn't know the state has not come from the page that was opened.
    way.onmessage = ({data}) => {
      const said = new URLSearchParams(data);
      if (said.get('state') == state) end(said.get('code') || '');
    };
    const address = crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier)).then(hash => {
      const challenge = btoa(String.fromCharCode(...new Uint8Array(hash))).replace(/[+]/g, '-').replace(/[/]/g, '_').replace('=', '');
      return page + '&' + new URLSearchParams(
        {redirect_uri: redirect, state, nonce, code_challenge_method: 'S256', code_challenge: challenge});
    });
    function go() {
      other = open('');  // now, since a touch allows it for a moment only
      if (!other) return false;
      other.opener = null;
      address.then(known => { other.location = known; });
      return true;
    }
    // For an iPhone the game's own buttons come too late after the touch.
    if (!go()) Notices.say(ELSEWHERE, 'GO THERE', () => go() ? Notices.unsay(ELSEWHERE) : end(''));
  }
  const end = number => visits.get(number)?.('');

  return {begin, end};
})();
