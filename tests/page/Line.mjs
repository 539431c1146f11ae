// A thin line to a service, as phones have it: all connections share its speed, and each byte takes its time.
//
//   const line = await Line.open('http://127.0.0.1:7780/', {megabits: 1, delay: 150});  // milliseconds, each way
//   await Phone.open(line.address);
import net from 'node:net';

export class Line {
  static async open(address, {megabits, delay = 0}) {
    const line = new Line(), {hostname, port} = new URL(address);
    line.bytesEachMillisecond = megabits * 125;
    line.delay = delay;
    const way = net.createServer(from => line.connect(from, net.connect(port || 80, hostname)));
    await new Promise(done => way.listen(0, '127.0.0.1', done));
    line.address = `http://127.0.0.1:${way.address().port}/`;
    setInterval(() => line.carry(), 2);
    return line;
  }
  due = [];
  credit = 0;
  last = performance.now();

  connect(from, to) {
    const greeted = performance.now() + 2 * this.delay;
    const later = call => setTimeout(call, this.delay);
    from.on('data', bytes => setTimeout(() => to.write(bytes), Math.max(greeted - performance.now(), 0) + this.delay));
    from.on('end', () => later(() => to.end()));
    to.on('data', bytes => { to.pause(); this.due.push({bytes, from, to}); });
    to.on('end', () => this.due.push({from}));
    for (const end of [from, to]) end.on('error', () => { from.destroy(); to.destroy(); });
  }
  carry() {
    const now = performance.now();
    this.credit = Math.min(this.credit + (now - this.last) * this.bytesEachMillisecond, 50 * this.bytesEachMillisecond);
    for (this.last = now; this.due.length && this.credit > 0;) {
      const {bytes, from, to} = this.due.shift();
      if (!bytes) { setTimeout(() => from.end(), this.delay); continue; }
      const part = bytes.subarray(0, Math.min(Math.ceil(this.credit), 1500));  // then it is the next one's turn
      this.credit -= part.length;
      setTimeout(() => from.write(part), this.delay);
      if (part.length < bytes.length) this.due.push({bytes: bytes.subarray(part.length), from, to});
      else to.resume();
    }
  }
}
