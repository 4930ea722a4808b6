import text from './document.md?raw';

/** Legal and help texts by their key. */
const TITLES: Record<string, string> = {
  TERMS: '用户协议',
  PRIVACY: '隐私政策',
  ALGO: '算法公示',
  PAID_AGGREMENT: '付费服务协议',
  COMPLAINT_GUIDELINES: '投诉指引',
};

/** The text, which is the same for all but the title. */
export function documentText(key: string): string | undefined {
  const title = TITLES[key];
  return title && text.replaceAll('{title}', title);
}
