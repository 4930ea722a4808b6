import type { Work } from './script';

/** The client suggests this, but it needs a real assistant. The answer says what the user can do instead. */
const byHand = (label: string, words: RegExp, answer: string): Work => ({
  label,
  words,
  script(reply) {
    reply.endSteps().say(answer);
    return {};
  },
});
export const polish = byHand(
  '优化文案',
  /优化.*文案/,
  '本地演示不能润色别人的文字。它会改自己写的开发信：先说“写一封开发信”，再说“正式一点”或“短一点”。',
);
export const businessCards = byHand(
  '整理名片',
  /名片/,
  '本地演示看不到名片。可以在「客户」里导入这些公司，批量选中后点「追问」，再说“核对名单”，就会按进口票数排出先后。',
);
