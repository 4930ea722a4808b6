import { existsSync, readFileSync } from 'node:fs';

/** Fonts with Arabic letters that come with Linux, macOS and Windows. */
const FILES = [
  '/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf',
  '/usr/share/fonts/dejavu-sans-fonts/DejaVuSans.ttf',
  '/System/Library/Fonts/Supplemental/Arial.ttf',
  'C:/Windows/Fonts/arial.ttf',
];

export interface SystemFont {
  file: Buffer;
  /** The number of the glyph for a character; 0 when it has none. */
  glyphOf(character: string): number;
  /** The width of each glyph in thousandths of the font size. */
  widths: number[];
}

/** Reads the tables of a TrueType font that say which glyph a character has, and how wide it is. */
function readFont(file: Buffer): SystemFont {
  const tables = new Map(
    Array.from({ length: file.readUInt16BE(4) }, (_, index) => {
      const at = 12 + index * 16;
      return [file.toString('latin1', at, at + 4), file.readUInt32BE(at + 8)] as const;
    }),
  );
  const startOf = (name: string) => tables.get(name) ?? 0;
  const unitsPerEm = file.readUInt16BE(startOf('head') + 18);
  const widthCount = file.readUInt16BE(startOf('hhea') + 34);
  const widths = Array.from({ length: file.readUInt16BE(startOf('maxp') + 4) }, (_, glyph) =>
    Math.round(
      (file.readUInt16BE(startOf('hmtx') + Math.min(glyph, widthCount - 1) * 4) * 1000) / unitsPerEm,
    ),
  );
  // The table for the characters up to U+FFFF is sorted into segments.
  const cmap = startOf('cmap');
  const segments =
    Array.from(
      { length: file.readUInt16BE(cmap + 2) },
      (_, index) => cmap + file.readUInt32BE(cmap + 8 + index * 8),
    ).find((at) => file.readUInt16BE(at) === 4) ?? 0;
  const size = segments ? file.readUInt16BE(segments + 6) : 0;
  const ends = segments + 14;
  const [starts, deltas, offsets] = [ends + size + 2, ends + size * 2 + 2, ends + size * 3 + 2];
  return {
    file,
    widths,
    glyphOf(character) {
      const code = character.charCodeAt(0);
      for (let at = 0; at < size; at += 2) {
        if (file.readUInt16BE(ends + at) < code) continue;
        const first = file.readUInt16BE(starts + at);
        if (first > code) return 0;
        const offset = file.readUInt16BE(offsets + at);
        const glyph = offset ? file.readUInt16BE(offsets + at + offset + (code - first) * 2) : code;
        return glyph && (glyph + file.readUInt16BE(deltas + at)) % 65_536;
      }
      return 0;
    },
  };
}

let font: SystemFont | null | undefined;
/** A font of this computer with Arabic letters, if there is one. */
export function systemFont(): SystemFont | null {
  const path = FILES.find((name) => existsSync(name));
  font ??= path === undefined ? null : readFont(readFileSync(path));
  return font;
}
