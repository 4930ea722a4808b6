import { deflateSync } from 'node:zlib';
import type { SystemFont } from './system-font';

const charactersFrom = (first: number, last: number): string[] =>
  Array.from({ length: last - first + 1 }, (_, index) => String.fromCharCode(first + index));

/** The objects of an embedded font; its first one has the number `first`. */
export function fontObjects({ file, widths, glyphOf }: SystemFont, first: number): string[] {
  const names = [charactersFrom(0x20, 0x3a), charactersFrom(0x600, 0x6ff), charactersFrom(0xfb50, 0xfefc)]
    .flat()
    .filter((letter) => glyphOf(letter))
    .map(
      (letter) =>
        `<${glyphOf(letter).toString(16).padStart(4, '0')}> <${Buffer.from(letter.normalize('NFKC'), 'utf16le').swap16().toString('hex')}>`,
    );
  // Lets readers copy and search the text. Each list may have a hundred entries.
  const lists = Array.from({ length: Math.ceil(names.length / 100) }, (_, index) => {
    const entries = names.slice(index * 100, index * 100 + 100);
    return `${entries.length} beginbfchar\n${entries.join('\n')}\nendbfchar`;
  });
  const characters = `/CIDInit /ProcSet findresource begin 12 dict begin begincmap /CMapName /Arabic def /CMapType 2 def 1 begincodespacerange <0000> <FFFF> endcodespacerange\n${lists.join('\n')}\nendcmap end end`;
  const data = deflateSync(file).toString('latin1');
  return [
    `<</Type/Font/Subtype/Type0/BaseFont/Arabic/Encoding/Identity-H/DescendantFonts[${first + 1} 0 R]/ToUnicode ${first + 4} 0 R>>`,
    `<</Type/Font/Subtype/CIDFontType2/BaseFont/Arabic/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/CIDToGIDMap/Identity/W[0[${widths.join(' ')}]]/FontDescriptor ${first + 2} 0 R>>`,
    `<</Type/FontDescriptor/FontName/Arabic/Flags 4/FontBBox[-1000 -400 2000 1200]/ItalicAngle 0/Ascent 900/Descent -300/CapHeight 700/StemV 80/FontFile2 ${first + 3} 0 R>>`,
    `<</Length ${data.length}/Length1 ${file.length}/Filter/FlateDecode>>stream\n${data}\nendstream`,
    `<</Length ${characters.length}>>stream\n${characters}\nendstream`,
  ];
}
