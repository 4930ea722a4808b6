const ASCII: Record<string, string> = {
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
const FULL_WIDTH = new RegExp(`[${Object.keys(ASCII).join('')}]`, 'g');

/** Replaces Chinese punctuation in diagram source by ASCII, as required by mermaid. */
export const preprocessContent = (source: string): string =>
  source.replace(FULL_WIDTH, (character) => ASCII[character] ?? character);
