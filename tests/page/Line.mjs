// A thin line to a service, as phones have it: all connections share its speed, and each byte takes its time.
//
//   const line = await Line.open('http://127.0.0.1:7780/', {megabits: 1, delay: 150});  // milliseconds, each way
//   await Phone.open(line.address);
import net from 'node:net';
import {setTimeout as pause} from 'node:timers/promises';

export class Line {
  static async open(address, {megabits, delay = 0}) {
    const line = new Line(), {hostname, port} = new URL(address);
    line.bytesEachMillisecond = megabits * 125;
    line.delay = delay;
    const way = net.createServer(from => line.connect(from, net.connect(port || 80, hostname)));
    await new Promise(done => way.listen(0, '127.0.0.1', done));
    line.address = `http://127.0.0.1:${way.address().port}/`;
    return line;
  }
  free = 0;  // when all that has been begun will be on its way

  connect(phone, service) {
    const cut = () => { phone.destroy(); service.destroy(); };
    for (const end of [phone, service]) end.on('error', cut);
    this.carry(phone, service, pause(2 * this.delay)).catch(cut);  // they greet each other first
    this.carry(service, phone).catch(cut);
  }
  // What is asked is little, and shares no speed.
  async carry(from, to, greeting) {
    await greeting;
    for await (const bytes of from)
      for (let i = 0; i < bytes.length; i += 1500) {  // then it is the next one's turn
        const part = bytes.subarray(i, i + 1500);
        if (!greeting && !to.destroyed) await this.share(part.length);
        setTimeout(() => to.write(part), this.delay);
      }
    setTimeout(() => to.end(), this.delay);
  }
  async share(bytes) {
    const now = performance.now(), late = 50;  // milliseconds that a busy machine may catch up on
    this.free = Math.max(this.free, now - late) + bytes / this.bytesEachMillisecond;
    if (this.free > now) await pause(this.free - now);
  }
}
