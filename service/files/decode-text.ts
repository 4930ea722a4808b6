const UTF16 = [
  { mark: [0xff, 0xfe], encoding: 'utf-16le' },
  { mark: [0xfe, 0xff], encoding: 'utf-16be' },
];

/** Decodes a text file as Chinese computers write them: Unicode, or GB 18030. */
export function decodeText(content: Uint8Array): string {
  const utf16 = UTF16.find(({ mark }) => mark.every((byte, index) => content[index] === byte));
  if (utf16) return new TextDecoder(utf16.encoding).decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    return new TextDecoder('gb18030').decode(content);
  }
}
