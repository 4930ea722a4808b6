const UTF16 = [
  { mark: [0xff, 0xfe], encoding: 'utf-16le' },
  { mark: [0xfe, 0xff], encoding: 'utf-16be' },
];

/** Decodes a text file: Unicode, or the older encodings for Chinese and for Western European languages. */
export function decodeText(content: Uint8Array): string {
  const utf16 = UTF16.find(({ mark }) => mark.every((byte, index) => content[index] === byte));
  if (utf16) return new TextDecoder(utf16.encoding).decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    const latin = new TextDecoder('windows-1252').decode(content);
    // Accented letters stand between others; Chinese characters have two bytes, mostly both outside ASCII.
    return /[a-z][À-ÿ][a-z]/i.test(latin) ? latin : new TextDecoder('gb18030').decode(content);
  }
}
