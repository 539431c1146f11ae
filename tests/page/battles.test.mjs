// The recorded battles end in the browser's program as they do on a desktop, step by step. Plays them in node alone.
import assert from 'node:assert/strict';
import {execFileSync} from 'node:child_process';
import fs from 'node:fs';
import {fileURLToPath} from 'node:url';

process.chdir(fileURLToPath(new URL('../..', import.meta.url)));
const folder = 'tests/battles/', battles = fs.readdirSync(folder).filter(file => file.endsWith('.battle'));
assert.notEqual(battles.length, 0);
for (const battle of battles) {
  const said = execFileSync(process.execPath, ['build/page/battle.js', '--script', folder + battle], {encoding: 'utf8'});
  const {winner, score_home, score_away, hash} = JSON.parse(said);
  const [, end] = fs.readFileSync(folder + battle, 'utf8').split('\n');
  assert.equal(`ends ${winner} ${score_home} ${score_away} ${hash}`, end, battle);
}
