// A phone with the browser engine of iPhones: Debian's WebKitGTK, on a screen that nobody sees. It has no touch, so a
// finger is a mouse there.
import {spawn} from 'node:child_process';
import {once} from 'node:events';
import fs from 'node:fs';
import {createInterface} from 'node:readline';
import {Phone} from './Phone.mjs';

const helpers = [];

export class ApplePhone extends Phone {
  static async open(address, {size = [844, 390]} = {}) {
    const screen = helper('Xvfb', ['-displayfd', '1', '-screen', '0', '1280x800x24', '-nolisten', 'tcp']);
    const [display] = await once(createInterface(screen.stdout), 'line');
    const port = 20000 + process.pid % 20000;
    helper('WebKitWebDriver', [`--port=${port}`], {...process.env, DISPLAY: `:${display}`, LIBGL_ALWAYS_SOFTWARE: '1'});
    const phone = new ApplePhone(null, null, size);
    phone.driver = `http://127.0.0.1:${port}/session`;
    const session = await phone.until(() => phone.ask('', {capabilities: {}}).catch(error => {
      if (error.cause) return null;  // it doesn't listen yet
      throw error;
    }), 30, 'the browser begins');
    phone.driver += `/${session.sessionId}`;
    await phone.ask('/window/rect', {width: size[0], height: size[1]});
    await phone.go(address);
    return phone;
  }
  static close() { for (const child of helpers.splice(0).reverse()) child.kill(); }

  async ask(what, body) {
    const answer = await fetch(this.driver + what, body && {method: 'POST', body: JSON.stringify(body)});
    const {value} = await answer.json();
    if (!answer.ok) throw new Error(`${value.error}: ${value.message}`);
    return value;
  }
  async go(address) {
    await this.ask('/url', {url: address});
    this.size = await this.run(() => [innerWidth, innerHeight]);
  }
  run(code, ...words) { return this.ask('/execute/sync', {script: `return (${code})(...arguments)`, args: words}); }
  see(name = '') { return this.run(wanted => window.game ? window.game.see(wanted) : null, name); }
  async touch(type, place) {
    const actions = [];
    if (place) actions.push({type: 'pointerMove', x: Math.round(place[0] * this.size[0]), y: Math.round(place[1] * this.size[1])});
    if (type == 'touchStart') actions.push({type: 'pointerDown', button: 0});
    if (type == 'touchEnd') actions.push({type: 'pointerUp', button: 0});
    await this.ask('/actions', {actions: [{type: 'pointer', id: 'finger', parameters: {pointerType: 'mouse'}, actions}]});
  }
  type(text) {
    const actions = [...text].flatMap(value => [{type: 'keyDown', value}, {type: 'keyUp', value}]);
    return this.ask('/actions', {actions: [{type: 'key', id: 'keyboard', actions}]});
  }
  async picture(path) { fs.writeFileSync(path, Buffer.from(await this.ask('/screenshot'), 'base64')); }
}

function helper(program, words, env = process.env) {
  const child = spawn(program, words, {env, stdio: ['ignore', 'pipe', 'inherit']});
  helpers.push(child);
  return child;
}
process.on('exit', () => ApplePhone.close());
