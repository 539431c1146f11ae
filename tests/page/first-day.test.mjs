// A new player's first minutes.
import {Phone} from './Phone.mjs';
import {firstDay} from './firstDay.mjs';

await firstDay(await Phone.open(process.argv[2]));
await Phone.close();
