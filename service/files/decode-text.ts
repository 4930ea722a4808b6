const count = (text: string, pattern: RegExp): number => text.match(pattern)?.length ?? 0;

/**
 * Decodes text of unknown encoding: Unicode, GB 18030 or Windows-1252. In European texts accented letters are
 * single high bytes, while Chinese characters are sequences of them.
 */
export function decodeText(content: Uint8Array): string {
  const [first, second] = content;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(content);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    const bytes = Buffer.from(content).toString('latin1');
    const accents = count(bytes, /(?<![\x80-\xff])[\x80-\xff](?![\x80-\xff])/g);
    const isEuropean = accents > count(bytes, /[\x80-\xff]{2,}/g);
    return new TextDecoder(isEuropean ? 'windows-1252' : 'gb18030').decode(content);
  }
}
