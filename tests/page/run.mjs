// Called by `run`. Starts a service of its own for each test, a file NAME.test.mjs that gets the page's address and fails
// by its exit code.
import {spawn} from 'child_process';
import fs from 'fs';
import os from 'os';
import path from 'path';
import {fileURLToPath} from 'url';

const here = path.dirname(fileURLToPath(import.meta.url)), house = path.join(here, '../..');
const wanted = process.argv.slice(2);
const longest = 10 * 60;  // seconds

function start(program, words, folder) {
  return spawn(program, words, {cwd: folder, stdio: ['ignore', 'pipe', 'pipe']});
}
function collect(child) {
  const said = {text: ''};
  for (const stream of [child.stdout, child.stderr]) stream.on('data', bytes => said.text += bytes);
  return said;
}
const ended = child => new Promise(done => child.on('exit', (code, signal) => done(signal || code)));

async function play(name) {
  const data = fs.mkdtempSync(path.join(os.tmpdir(), 'page-test-'));
  const service = start(path.join(house, 'build/release/brakmoor-server'),
    ['--page', path.join(house, 'build/page/site'), '--listen', '127.0.0.1:0', '--data', data], house);
  const log = collect(service), over = ended(service);
  let port;
  for (let i = 0; i < 100 && !port; ++i) {
    await new Promise(done => setTimeout(done, 100));
    port = /listens on port (\d+)/.exec(log.text)?.[1];
  }
  const test = start(process.execPath, [path.join(here, name), `http://127.0.0.1:${port}/`], here);
  const said = collect(test), timer = setTimeout(() => test.kill('SIGKILL'), longest * 1000);
  const result = await ended(test);
  clearTimeout(timer);
  service.kill('SIGKILL');
  await over;
  fs.rmSync(data, {recursive: true, force: true});
  return result === 0 ? null : `${result}\n${said.text}\nThe service said:\n${log.text}`;
}

const due = fs.readdirSync(here).filter(file => file.endsWith('.test.mjs'))
  .filter(file => !wanted.length || wanted.some(word => file.startsWith(word))).sort().reverse();  // the longest are not among the first names
let failures = 0;
async function playAll() {
  for (let name; (name = due.shift());) {
    const begin = Date.now();
    let problem = await play(name);
    if (problem) {  // a busy machine lets a player come too late; a fault shows itself twice
      console.log(`again   ${name}: ${problem}`);
      problem = await play(name);
    }
    console.log(`${problem ? 'FAILED' : 'passed'}  ${name}  ${((Date.now() - begin) / 1000).toFixed(0)} s`);
    if (problem) { ++failures; console.log(problem); }
  }
}
await Promise.all([playAll(), playAll()]);  // each draws with several cores
process.exit(failures ? 1 : 0);
