// Usage: node look.mjs ADDRESS SECONDS PICTURE.png: what a phone shows after so many seconds.
import {Phone} from './Phone.mjs';
const [, , address, seconds, picture] = process.argv;
const phone = await Phone.open(address);
await phone.page.waitForTimeout(+seconds * 1000);
await phone.picture(picture);
console.log(await phone.see(), phone.errors.slice(0, 5), await phone.times());
await Phone.close();
