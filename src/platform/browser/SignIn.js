// Visits to somebody elsewhere who vouches for the player. His page stands in a window of its own and sends the player on
// to signed-in.html, which tells what he has brought.
var SignIn = (() => {
  const visits = new Map();  // how each is ended, with the code that it brought

  function begin(number, page, verifier, nonce, state) {
    const redirect = location.origin + '/signed-in.html';
    const way = new BroadcastChannel('signed-in');
    const end = code => {
      if (!visits.delete(number)) return;
      way.close();
      clearTimeout(patience);
      const texts = [code, redirect].map(text => stringToNewUTF8(text));
      _signInEnded(number, ...texts);
      texts.forEach(text => _free(text));
    };
    const patience = setTimeout(end, 120000, '');
    visits.set(number, end);
    // Whoever doesn't know the state has not come from the page that was opened.
    way.onmessage = ({data}) => {
      const said = new URLSearchParams(data);
      if (said.get('state') == state) end(said.get('code') || '');
    };
    const other = open('');  // now, since a touch allows it for a moment only
    if (!other) return end('');
    other.opener = null;
    crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier)).then(hash => {
      const challenge = btoa(String.fromCharCode(...new Uint8Array(hash))).replace(/[+]/g, '-').replace(/[/]/g, '_').replace('=', '');
      other.location = page + '&' + new URLSearchParams(
        {redirect_uri: redirect, state, nonce, code_challenge_method: 'S256', code_challenge: challenge});
    });
  }
  const end = number => visits.get(number)?.('');

  return {begin, end};
})();
