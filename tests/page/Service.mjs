// A service of a test's own, with a folder that goes with the test.
//
//   const service = await Service.start({page: 'folder', words: ['--region', 'eu']});
//   await service.set('pages=http://127.0.0.1:7780');
//   await service.renew({page: 'folder of the next version'});  // the same address
import {execFileSync, spawn} from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import {fileURLToPath} from 'node:url';

export const house = fileURLToPath(new URL('../..', import.meta.url));
const program = path.join(house, 'build/release/brakmoor-server');
const folders = [], running = new Set();
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL');
  for (const folder of folders) fs.rmSync(folder, {recursive: true, force: true});
});

export function makeFolder() {
  folders.push(fs.mkdtempSync(path.join(os.tmpdir(), 'page-test-')));
  return folders.at(-1);
}

export class Service {
  static async start(options = {}) {
    const service = new Service();
    await service.begin(options);
    return service;
  }
  data = makeFolder();
  port = 0;

  async begin({page = path.join(house, 'build/page/site'), words = []}) {
    this.child = spawn(program, ['--page', page, '--listen', `127.0.0.1:${this.port}`, '--data', this.data, ...words],
      {stdio: ['ignore', 'pipe', 'pipe']});
    running.add(this.child);
    this.said = '';
    this.ended = new Promise(done => this.child.on('exit', done));
    this.port = await new Promise((done, fail) => {
      for (const stream of [this.child.stdout, this.child.stderr])
        stream.on('data', text => {
          const found = /listens on port (\d+)\s/.exec(this.said += text);
          if (found) done(found[1]);
        });
      this.ended.then(() => fail(new Error(`the service has ended: ${this.said}`)));
    });
    this.address = `http://127.0.0.1:${this.port}/`;
  }
  async end() {
    this.child.kill('SIGKILL');
    await this.ended;
  }
  async renew(options) {
    await this.end();
    await this.begin(options);
  }
  set(...settings) {
    execFileSync(program, ['--data', this.data, ...settings.flatMap(setting => ['--set', setting])]);
  }
}
