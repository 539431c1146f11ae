// A new player's first minutes by touch: the first battle with its lesson to the end, then the menu.
const at = seen => [seen.x, seen.y];

export async function firstDay(phone) {
  await phone.scene('TutorialGameScene');
  for (let card = 1; card <= 4; ++card) {
    const mark = await phone.until(async () => phone.see('DeployMark'), 60, `card ${card} is asked for`);
    const asked = await phone.until(async () => phone.see('TutHighlight'), 60, `card ${card} shines`);
    await phone.drag(at(asked), at(mark));
    await phone.until(async () => !await phone.see('DeployMark'), 20, `card ${card} lands`);
  }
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
