// Music is heard from the first touch on, stops while the player is away, and comes back.
import {Phone} from './Phone.mjs';

const phone = await Phone.open('about:blank');
await phone.page.addInitScript(() => {
  // What goes to the loudspeaker also goes through a meter.
  const connect = AudioNode.prototype.connect;
  AudioNode.prototype.connect = function (to, ...more) {
    if (to == this.context.destination) connect.call(this, window.meter = this.context.createAnalyser());
    return connect.call(this, to, ...more);
  };
  window.isHeard = () => {
    if (window.meter?.context.state != 'running') return false;
    const samples = new Float32Array(window.meter.fftSize);
    window.meter.getFloatTimeDomainData(samples);
    return samples.some(sample => Math.abs(sample) > 0.01);
  };
});
const isHeard = () => phone.page.evaluate(() => window.isHeard());

await phone.page.goto(process.argv[2]);
await phone.scene('TutorialGameScene');
if (await isHeard()) throw new Error('a browser allows no sound before the first touch');
await phone.touchAt([0.5, 0.02]);
await phone.until(isHeard, 30, 'music is heard');
await phone.cover(true);
await phone.until(async () => !await isHeard(), 5, 'it is silent while nobody looks');
await phone.cover(false);
await phone.until(isHeard, 10, 'music is heard again');
await Phone.close();
