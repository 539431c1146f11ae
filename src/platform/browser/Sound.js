// What the game plays: voices, each a row of pieces that follow each other to the sample. The browser mixes them beside
// the page's own work, and allows it from the first touch on. Times are seconds on its clock for sounds.
var Sound = (() => {
  const ROOM = 8;  // beyond 1 a sum is pressed together instead of cut off
  const voices = new Map(), kept = new Map(), free = [];
  let context, out, last = 0, isSilent = false;

  function open(rate) {
    const touched = () => {
      if (!context) connect(rate);
      wake();
    };
    for (const event of ['touchend', 'mousedown', 'keydown'])
      addEventListener(event, touched, {capture: true, passive: true});
  }
  function connect(rate) {
    context = new AudioContext({sampleRate: rate, latencyHint: 'interactive'});
    const press = context.createWaveShaper();
    press.curve = Float32Array.from({length: 4097}, (_, i) => Math.tanh((i / 2048 - 1) * ROOM * 0.9));
    out = context.createGain();
    out.gain.value = 1 / ROOM;
    out.connect(press).connect(context.destination);
    context.onstatechange = wake;  // a phone call ends
  }
  function wake() {
    if (context && !isSilent && context.state != 'running') context.resume().catch(() => {});
  }
  function setSilent(wanted) {
    isSilent = wanted;
    if (isSilent) context?.suspend().catch(() => {});
    wake();
  }
  // Less than 0 while nothing can be heard.
  const time = () => context && context.state == 'running' && !isSilent ? context.currentTime : -1;

  const floats = (address, count) => HEAPF32.subarray(address >> 2, (address >> 2) + count);

  // ---- sounds that stay for the next time ----

  // One of so many samples, to be filled bit by bit: new memory costs more time than what lies in it.
  function keep(count, rate) {
    kept.set(++last, context.createBuffer(1, count, rate));
    return last;
  }
  const fill = (sound, samples, count, at) => kept.get(sound).copyToChannel(floats(samples, count), 0, at);
  const drop = sound => kept.delete(sound);  // what plays it may go on

  // ---- voices ----

  // With a pitch of 1.1 all that it plays is a tenth higher, and over sooner.
  function begin(id, volume, pitch) {
    const voice = {gain: context.createGain(), sources: new Set(), pitch};
    voices.set(id, voice);
    voice.gain.gain.value = volume;
    voice.gain.connect(out);
  }
  const setVolume = (id, volume) => void voices.get(id).gain.gain.setTargetAtTime(volume, context.currentTime, 0.005);
  function start(id, buffer, time, from) {
    const voice = voices.get(id), source = context.createBufferSource();
    source.buffer = buffer;
    source.playbackRate.value = voice.pitch;
    source.connect(voice.gain);
    source.onended = ended;
    source.voice = voice;
    voice.sources.add(source);
    source.start(time, from);
    return source;
  }
  function ended({target}) {
    const voice = target.voice;
    voice.sources.delete(target);
    if (target.isPiece) free.push(target.buffer);
    if (voice.isOver && !voice.sources.size) voice.gain.disconnect();
  }
  const play = (id, sound, from, time) => void start(id, kept.get(sound), time, from);
  // A piece of a sound that nobody needs again. Its place, of `most` samples, is taken by another one; silence at its end
  // hides nothing.
  function playPiece(id, samples, count, most, rate, time) {
    const piece = free.pop() || context.createBuffer(1, most, rate);
    piece.copyToChannel(floats(samples, count), 0);
    if (count < most) piece.getChannelData(0).fill(0, count);
    start(id, piece, time, 0).isPiece = true;
  }
  function end(id, isAtOnce) {
    const voice = voices.get(id), now = context.currentTime;
    voices.delete(id);
    voice.isOver = true;
    if (!voice.sources.size) voice.gain.disconnect();
    if (!isAtOnce) return;
    voice.gain.gain.setTargetAtTime(0, now, 0.005);
    for (const source of voice.sources) source.stop(now + 0.03);
  }

  return {open, setSilent, time, keep, fill, drop, begin, setVolume, play, playPiece, end};
})();
