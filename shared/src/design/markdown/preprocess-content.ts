const PLAIN: Record<string, string> = {
  '”': '"',
  '“': '"',
  '，': ',',
  '。': '.',
  '；': ';',
  '：': ':',
  '（': '(',
  '）': ')',
  '【': '[',
  '】': ']',
  '｛': '{',
  '｝': '}',
  '！': '!',
  '？': '?',
  '—': '-',
  '…': '...',
};
const WIDE = new RegExp(`[${Object.keys(PLAIN).join('')}]`, 'g');

/** Diagram source as the parser wants it where the assistant wrote its syntax in Chinese punctuation. */
export const preprocessContent = (source: string): string =>
  source.replace(WIDE, (sign) => PLAIN[sign] ?? sign);
