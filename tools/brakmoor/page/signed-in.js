// Whoever vouches for the player has sent him here: the game waits in another window.
new BroadcastChannel('signed-in').postMessage(location.search);
setTimeout(close, 100);
