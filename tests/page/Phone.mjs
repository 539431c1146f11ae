// A phone that plays the page: Debian's Chromium, with touch, as slow as wanted. The processor draws its picture, so a test
// whose players have to be in time takes a small one.
//
//   const phone = await Phone.open('http://127.0.0.1:7780/?meet', {size: [844, 390], density: 2, slower: 4});
//   await phone.tap('StartButton');                 // a control by its name, as soon as a touch reaches it
//   await phone.drag([0.1, 0.9], [0.3, 0.5]);       // from 0 to 1
//   await phone.picture('menu.png');
import {chromium} from 'playwright-core';

const pause = milliseconds => new Promise(done => setTimeout(done, milliseconds));
let browser;
const places = ['chromium', 'chromium-browser', 'google-chrome'].map(name => `/usr/bin/${name}`);

export class Phone {
  static async open(address, {size = [844, 390], density = 1, slower = 1, line, context} = {}) {
    browser ||= await start();
    const own = context || await browser.newContext(
      {viewport: {width: size[0], height: size[1]}, deviceScaleFactor: density, hasTouch: true, isMobile: true});
    const phone = new Phone(own, await own.newPage(), size);
    await phone.begin(slower, line);
    await phone.page.goto(address, {waitUntil: 'commit'});
    return phone;
  }
  static async close() {
    // Chromium sometimes never ends by itself. It does with this program, which has nothing else to do then.
    const patience = setTimeout(() => process.exit(), 10000);
    await browser?.close();
    clearTimeout(patience);
    browser = undefined;
  }

  constructor(context, page, size) {
    Object.assign(this, {context, page, size, errors: []});
  }
  async begin(slower, line) {
    this.page.on('pageerror', error => this.errors.push(String(error.stack || error)));
    this.page.on('console', message => {
      // That the service has no copy of a new player is an answer, and so is that the browser hasn't kept a file; browsers
      // call it an error.
      const isAnswer = /404/.test(message.text()) && message.location().url.includes('/v1/') || /CACHE_MISS/.test(message.text());
      if (message.type() == 'error' && !isAnswer) this.errors.push(message.text());
    });
    this.tools = await this.context.newCDPSession(this.page);
    if (slower > 1) await this.tools.send('Emulation.setCPUThrottlingRate', {rate: slower});
    if (line) {  // megabits a second
      await this.tools.send('Network.enable');
      await this.tools.send('Network.emulateNetworkConditions',
        {offline: false, latency: 20, downloadThroughput: line * 125000, uploadThroughput: line * 125000});
    }
    // How long the page itself works for each of its frames. A page that is covered has none.
    await this.page.addInitScript(() => {
      window.frameTimes = [];
      const next = requestAnimationFrame;
      window.requestAnimationFrame = call => next(time => {
        if (document.hidden) return document.addEventListener('visibilitychange', () => requestAnimationFrame(call), {once: true});
        const begin = performance.now();
        call(time);
        window.frameTimes.push(performance.now() - begin);
      });
    });
  }

  go(address) { return this.page.goto(address, {waitUntil: 'commit'}); }
  run(code, word) { return this.page.evaluate(code, word); }
  // From the next start on this is a player who has learnt everything, and what is given.
  async teach(player, stuff) {
    await this.until(() => this.see(), 120, 'the game begins');
    await this.run(({player, stuff}) => {
      const taught = {IsPassedGamePlayTutorial: true, IsPassedMenuTutorial: true, ...player};
      FS.writeFile('/player/playerdata', JSON.stringify({SavedPlayerData: taught}));
      if (stuff) FS.writeFile('/player/playerstuffdata', JSON.stringify({SavedPlayerStuffData: stuff}));
      Saves.changed('/player');
      // The new player's game would write its own record over it.
      Saves.changed = () => {};
      window.requestAnimationFrame = () => 0;
    }, {player, stuff});
    await pause(2000);  // until it is kept
  }

  // What a player sees of a control, or of the game when no name is given; null when it isn't there.
  see(name = '') { return this.page.evaluate(wanted => window.game ? window.game.see(wanted) : null, name); }
  // Seconds that a battle has lasted; 0 while there is none.
  async clock() { return ((await this.see('BattleTimeTxt'))?.text ?? '').split(':').reduce((sum, part) => sum * 60 + +part, 0); }
  // `seconds` are those of a machine with time: a busy one may take three times as long.
  async until(what, seconds = 30, why = String(what)) {
    for (const end = Date.now() + 3 * seconds * 1000; Date.now() < end; await pause(50)) {
      const found = await what();
      if (found) return found;
    }
    throw new Error(`not within 3 * ${seconds} s: ${why}\n${this.errors.join('\n')}`);
  }
  async scene(name, seconds = 60) { await this.until(async () => (await this.see())?.scene == name, seconds, `scene ${name}`); }
  async tap(name, seconds = 30) {
    const place = await this.until(async () => {
      const seen = await this.see(name);
      return seen?.isTouchable && seen;
    }, seconds, `${name} can be touched`);
    await this.touchAt([place.x, place.y]);
  }
  async touchAt(place) {
    await this.touch('touchStart', place);
    await pause(60);
    await this.touch('touchEnd');
  }
  async drag(from, to, milliseconds = 300) {
    const steps = 8;
    await this.touch('touchStart', from);
    for (let i = 1; i <= steps; ++i) {
      await pause(milliseconds / steps);
      await this.touch('touchMove', [0, 1].map(k => from[k] + (to[k] - from[k]) * i / steps));
    }
    await this.touch('touchEnd');
  }
  touch(type, place) {
    const touchPoints = place ? [{x: place[0] * this.size[0], y: place[1] * this.size[1]}] : [];
    return this.tools.send('Input.dispatchTouchEvent', {type, touchPoints});
  }

  // Another application covers the page, or it is seen again.
  cover(isCovered) {
    return this.page.evaluate(isHidden => {
      Object.defineProperty(document, 'hidden', {value: isHidden, configurable: true});
      document.dispatchEvent(new Event('visibilitychange', {bubbles: true}));
    }, isCovered);
  }

  // Ends the page's process at once, as a phone does that needs the memory: nothing in the page hears of it.
  async kill() {
    const crashed = this.page.waitForEvent('crash');
    this.tools.send('Page.crash').catch(() => {});
    await crashed;
    await this.page.close();
  }

  picture(path) { return this.page.screenshot({path}); }
  // Milliseconds: half of the frames, 99 of 100, all of them. Forgets them.
  async times() {
    const all = (await this.page.evaluate(() => window.frameTimes.splice(0))).sort((a, b) => a - b);
    const at = share => +(all[Math.min(all.length - 1, Math.floor(all.length * share))] ?? 0).toFixed(1);
    return {frames: all.length, half: at(0.5), most: at(0.99), longest: at(1)};
  }
}

async function start() {
  for (const executablePath of [process.env.CHROMIUM, ...places].filter(Boolean)) {
    try {
      return await chromium.launch({executablePath, args: [
        '--use-gl=angle', '--use-angle=swiftshader', '--enable-unsafe-swiftshader',  // without a graphics card
        '--disable-background-networking', '--disable-component-update',
        // Several phones in one browser: each believes that it is looked at.
        '--disable-renderer-backgrounding', '--disable-background-timer-throttling', '--disable-backgrounding-occluded-windows']});
    } catch (error) {
      if (!String(error).includes("doesn't exist") && !String(error).includes('ENOENT')) throw error;
    }
  }
  throw new Error('No Chromium: tools/install-packages page');
}
