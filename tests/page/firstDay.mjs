// A new player's first minutes by touch: the first battle with its lesson to the end, then the menu.
const at = seen => [seen.x, seen.y];

// Plays the card that the lesson asks for, where it wants to have it. Where frames are slow it may still be moving there.
export async function playAskedCard(phone) {
  await phone.until(async () => {
    const card = await phone.see('TutHighlight'), mark = await phone.see('DeployMark');
    if (!card || !mark) return false;
    await phone.drag(at(card), at(mark));
    return phone.until(async () => !await phone.see('DeployMark'), 5).catch(() => false);
  }, 60, 'a card is asked for and lands');
}

export async function firstDay(phone) {
  await phone.scene('TutorialGameScene');
  for (let card = 1; card <= 4; ++card) await playAskedCard(phone);
  await phone.tap('UpgradeBtn', 60);
  // From now on he fights as he likes.
  await phone.until(async () => {
    const end = await phone.see('OkBtn');
    if (end?.isTouchable) await phone.touchAt(at(end));
    else if (!end) await phone.drag([0.13 + Math.random() * 0.25, 0.88], [0.3, 0.35 + Math.random() * 0.25], 200);
    return (await phone.see()).scene == 'Menu';
  }, 400, 'the first battle leads to the menu');
  if (phone.errors.length) throw new Error(phone.errors.join('\n'));
}
