// Called by `run`. Starts a service of its own for each test, a file NAME.test.mjs that gets the page's address and fails
// by its exit code.
import {spawn} from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import {house, Service} from './Service.mjs';

const here = path.join(house, 'tests/page');
const wanted = process.argv.slice(2);
const longest = 20 * 60;  // seconds

async function play(name) {
  const service = await Service.start();
  const test = spawn(process.execPath, [path.join(here, name), service.address], {cwd: here, stdio: ['ignore', 'pipe', 'pipe']});
  let said = '';
  for (const stream of [test.stdout, test.stderr]) stream.on('data', bytes => { said += bytes; });
  const timer = setTimeout(() => test.kill('SIGKILL'), longest * 1000);
  const result = await new Promise(done => test.on('exit', (code, signal) => done(signal || code)));
  clearTimeout(timer);
  await service.end();
  return result === 0 ? null : `${result}\n${said}\nThe service said:\n${service.said}`;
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
