import { isTableStart, startsWithBar } from './table-row';

/**
 * A part of a markdown text that can be parsed independently. The text is split line by line, and the meaning of a line
 * depends only on the lines before it. So streamed text gives the same blocks as the complete text, and finished blocks
 * are never processed again.
 */
export interface Block {
  kind: 'text' | 'code' | 'table' | 'list' | 'formula';
  /** Start position in the text. */
  start: number;
  source: string;
  /** Positions in the source where a long list or table is split into pieces that render independently. */
  cuts: readonly number[];
  /** The block is not finished: further text may belong to it. */
  isOpen: boolean;
}

interface Draft {
  kind: Block['kind'];
  start: number;
  /** End of the last non-empty line. */
  end: number;
  cuts: number[];
  /** The last line, its start position, and the end of the block before that line. */
  line: string;
  lineStart: number;
  endBefore: number;
  /** Matches the closing line of blocks that may contain empty lines. */
  until: RegExp | null;
  afterBlank: boolean;
  /** For lists: the character of the list marker, and the column where the text of the current item starts. */
  marker: string;
  column: number;
  /** For tables: the header starts with "|". */
  hasLeadingBars: boolean;
  indented: boolean;
}

const MIN_LIST_PIECE_LENGTH = 200;
const MIN_TABLE_PIECE_LENGTH = 1200;
/** Longer paragraphs are split at a line end, as the last block is parsed again with every update. */
const MAX_PARAGRAPH_LENGTH = 8000;

const FENCE = /^ {0,3}(`{3,}(?=[^`]*$)|~{3,})/;
const HEADING = /^ {0,3}#{1,6}(?:[ \t]|$)/;
const RULE = /^ {0,3}([*_-])(?:[ \t]*\1){2,}[ \t]*$/;
const ITEM = /^( {0,3})([*+-]|\d{1,9}[.)])([ \t]+(?=\S)|[ \t]*$)/;
const INTERRUPTING_ITEM = /^ {0,3}(?:[*+-]|1[.)])[ \t]+\S/;
const INDENTED = /^(?: {4}| {0,3}\t)/;
const QUOTE = /^ {0,3}>/;
const INNER_BAR = /[^\\]\|/;
const FORMULA = /^ {0,3}(?:\$\$|\\\[)/;
const HIDDEN = /^ {0,3}<(?:(!--)|(script|style)(?=[\s>]))/i;
/** All blocks except paragraphs start with one of these characters; a fast check for most lines. */
const SPECIAL = /^\s*[`~#*_+\-\d>$\\<|]/;

/** Faster than a regular expression; called for every line. */
const isBlank = (line: string): boolean => !line.trim();
const isIndented = (line: string): boolean => line.startsWith(' ') || line.startsWith('\t');

const columnsBefore = (line: string): number => {
  let columns = 0;
  for (let index = 0; index < line.length; index += 1) {
    if (line[index] === ' ') columns += 1;
    else if (line[index] === '\t') columns += 4 - (columns % 4);
    else break;
  }
  return columns;
};

const startsOther = (line: string): boolean =>
  SPECIAL.test(line) &&
  (HEADING.test(line) || FENCE.test(line) || FORMULA.test(line) || (RULE.test(line) && !/^\s*-/.test(line)));

/** Splits lines into blocks; `open` is the block to which the next line may belong. */
class BlockReader {
  constructor(
    public done: Draft[] = [],
    public open: Draft | null = null,
  ) {}

  read(line: string, start: number): void {
    const block = this.open;
    if (!block) this.#start(line, start);
    else if (block.until) this.#readUntilEnd(block, line, start);
    else if (block.kind === 'table') this.#readTableLine(block, line, start);
    else if (block.kind === 'list') this.#readListLine(block, line, start);
    else this.#readTextLine(block, line, start);
  }

  #addLine(block: Draft, line: string, start: number): void {
    block.line = line;
    block.lineStart = start;
    block.endBefore = block.end;
    block.afterBlank = isBlank(line);
    if (!block.afterBlank || block.until) block.end = start + line.length;
  }

  #close(): void {
    if (this.open) this.done.push(this.open);
    this.open = null;
  }

  #startNext(line: string, start: number): void {
    this.#close();
    this.#start(line, start);
  }

  #start(line: string, start: number): void {
    if (isBlank(line)) return;
    const block: Draft = {
      kind: 'text',
      start,
      end: start + line.length,
      cuts: [],
      line,
      lineStart: start,
      endBefore: start,
      until: null,
      afterBlank: false,
      marker: '',
      column: 0,
      hasLeadingBars: false,
      indented: isIndented(line) && INDENTED.test(line),
    };
    this.open = block;
    if (block.indented || !SPECIAL.test(line)) return;

    const fence = FENCE.exec(line)?.[1];
    if (fence) {
      block.kind = 'code';
      block.until = new RegExp(`^ {0,3}${fence[0]}{${fence.length},}[ \\t]*$`);
      return;
    }
    if (HEADING.test(line) || RULE.test(line)) return this.#close();
    if (FORMULA.test(line)) {
      const [end, closed] = line.includes('$$') ? [/\$\$\s*$/, /\$\$.+\$\$\s*$/] : [/\\\]\s*$/, /\\\]\s*$/];
      // With further text after a closed formula, the line is a paragraph.
      if (/^\s*(?:\$\$.+?\$\$|\\\[.+?\\\])\s*\S/.test(line)) return;
      block.kind = 'formula';
      block.until = end;
      if (closed.test(line)) this.#close();
      return;
    }
    const hidden = HIDDEN.exec(line);
    if (hidden) {
      block.until = hidden[1] ? /-->/ : new RegExp(`</${hidden[2]}>`, 'i');
      if (block.until.test(line)) this.#close();
      return;
    }
    const item = ITEM.exec(line);
    if (item) {
      block.kind = 'list';
      this.#startItem(block, item);
    }
  }

  #startItem(block: Draft, [, indent = '', marker = '', gap = '']: RegExpExecArray): void {
    block.marker = marker.at(-1) ?? '';
    block.column = indent.length + marker.length + (gap.length > 4 || !gap ? 1 : columnsBefore(gap));
  }

  #readUntilEnd(block: Draft, line: string, start: number): void {
    // An empty line ends a formula, so that stray dollar signs do not affect the rest of an answer.
    if (block.kind === 'formula' && isBlank(line)) {
      block.kind = 'text';
      return this.#close();
    }
    this.#addLine(block, line, start);
    if (block.until?.test(line)) this.#close();
  }

  #readTableLine(block: Draft, line: string, start: number): void {
    if (isBlank(line)) return this.#close();
    if (!startsWithBar(line)) {
      const isText = block.hasLeadingBars && !INNER_BAR.test(line);
      if (isText || startsOther(line) || QUOTE.test(line) || ITEM.test(line))
        return this.#startNext(line, start);
    }
    if (start - block.start - (block.cuts.at(-1) ?? 0) >= MIN_TABLE_PIECE_LENGTH)
      block.cuts.push(start - block.start);
    this.#addLine(block, line, start);
  }

  #readListLine(block: Draft, line: string, start: number): void {
    if (isBlank(line)) return this.#addLine(block, line, start);
    const indent = columnsBefore(line);
    if (indent >= block.column) return this.#addLine(block, line, start);
    const item = RULE.test(line) ? null : ITEM.exec(line);
    if (item) {
      if (item[2]?.at(-1) !== block.marker) return this.#startNext(line, start);
      if (start - block.start - (block.cuts.at(-1) ?? 0) >= MIN_LIST_PIECE_LENGTH)
        block.cuts.push(start - block.start);
      this.#startItem(block, item);
      return this.#addLine(block, line, start);
    }
    if (block.afterBlank || startsOther(line) || RULE.test(line) || QUOTE.test(line))
      return this.#startNext(line, start);
    this.#addLine(block, line, start);
  }

  #readTextLine(block: Draft, line: string, start: number): void {
    if (block.indented) {
      if (isBlank(line) || INDENTED.test(line)) return this.#addLine(block, line, start);
      return this.#startNext(line, start);
    }
    if (isBlank(line)) return this.#close();
    if (start - block.start > MAX_PARAGRAPH_LENGTH) return this.#startNext(line, start);
    if (isTableStart(block.line, line)) return this.#addLine(this.#tableFromLastLine(block), line, start);
    if (SPECIAL.test(line) && (startsOther(line) || INTERRUPTING_ITEM.test(line) || HIDDEN.test(line)))
      return this.#startNext(line, start);
    this.#addLine(block, line, start);
  }

  /** Converts the last line of a paragraph to the header of a table; the lines above stay a paragraph. */
  #tableFromLastLine(block: Draft): Draft {
    const { line, lineStart } = block;
    let table = block;
    if (lineStart > block.start) {
      block.end = block.endBefore;
      this.done.push(block);
      table = { ...block, start: lineStart, end: lineStart + line.length };
      this.open = table;
    }
    table.kind = 'table';
    table.hasLeadingBars = startsWithBar(line);
    return table;
  }

  /** Treats a line that starts with "|" as a table header, so that an incomplete table is not shown as text. */
  expectTable(): void {
    const block = this.open;
    if (block?.kind !== 'text' || block.until || block.indented || !startsWithBar(block.line)) return;
    this.#tableFromLastLine(block);
  }
}

const toBlock = ({ kind, start, end, cuts }: Draft, text: string, isOpen: boolean): Block => ({
  kind,
  start,
  source: text.slice(start, end),
  cuts: cuts.filter((cut) => cut < end - start),
  isOpen,
});

/** An incomplete table delimiter or row, not rendered yet. */
const BARE_BAR = /^ {0,3}\|[\s:]*$/;

/** Splits a growing text into blocks. Starts again if the text does not continue the previous one. */
export class BlockSplitter {
  #text = '';
  #hasCarriageReturns = false;
  /** End of the last complete line that was read. */
  #position = 0;
  #reader = new BlockReader();
  /** Finished blocks; the same array as long as the text only grows. */
  settled: Block[] = [];

  /** Reads new text and returns the blocks at the end that may still change. */
  update(content: string): Block[] {
    // Comparing a slice is much faster than `startsWith`.
    const isContinued = !this.#hasCarriageReturns && content.slice(0, this.#text.length) === this.#text;
    if (!isContinued || content.includes('\r', this.#text.length))
      this.#hasCarriageReturns = content.includes('\r');
    const text = this.#hasCarriageReturns ? content.replace(/\r\n?/g, '\n') : content;
    if (!isContinued && !text.startsWith(this.#text)) {
      this.#position = 0;
      this.#reader = new BlockReader();
      this.settled = [];
    }
    this.#text = text;
    for (let end = text.indexOf('\n', this.#position); end >= 0; end = text.indexOf('\n', this.#position)) {
      this.#reader.read(text.slice(this.#position, end), this.#position);
      this.#position = end + 1;
    }
    for (const draft of this.#reader.done.splice(0)) this.settled.push(toBlock(draft, text, false));

    // The last line may still grow, so it is read by a copy of the reader.
    const open = this.#reader.open;
    const preview = new BlockReader([], open && { ...open, cuts: [...open.cuts] });
    const line = text.slice(this.#position);
    if (line && (open?.until || !BARE_BAR.test(line))) preview.read(line, this.#position);
    preview.expectTable();
    const tail = preview.done.map((draft) => toBlock(draft, text, false));
    return preview.open ? [...tail, toBlock(preview.open, text, true)] : tail;
  }
}
