import { isTableStart, startsWithBar } from './table-row';

/**
 * A stretch of markdown that can be parsed by itself. The text is read once, line by line and only forwards:
 * what a line means depends on the lines before it alone, so text that arrived in pieces gives the same blocks
 * as the whole text at once, and a block that ended never has to be looked at again.
 */
export interface Block {
  kind: 'text' | 'code' | 'table' | 'list' | 'formula';
  /** Where it begins in the text. */
  at: number;
  source: string;
  /** Places in the source where a long list or table may be cut into pieces that are drawn on their own. */
  cuts: readonly number[];
  /** More of it may still arrive. */
  open: boolean;
}

interface Draft {
  kind: Block['kind'];
  at: number;
  /** End of its last line that is not blank. */
  end: number;
  cuts: number[];
  /** Its last line, where that begins, and where the block ended before it. */
  line: string;
  lineAt: number;
  endBefore: number;
  /** The line that ends it, for blocks that blank lines do not end. */
  until: RegExp | null;
  afterBlank: boolean;
  /** List: the character that marks its items, and the column where the current item's text begins. */
  marker: string;
  column: number;
  indented: boolean;
}

const LIST_PIECE = 200;
const TABLE_PIECE = 1200;
/** Text without a blank line is cut here at a line's end, so that reading its last part again stays cheap. */
const LONGEST_TEXT = 8000;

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
/** Any block but a paragraph begins with one of these, so most lines need no closer look. */
const SPECIAL = /^\s*[`~#*_+\-\d>$\\<|]/;

/** Asked for every line, and cheaper than an expression. */
const isBlank = (line: string): boolean => !line.trim();
const isIndented = (line: string): boolean => line.startsWith(' ') || line.startsWith('\t');

const columnsBefore = (line: string): number => {
  let columns = 0;
  for (let at = 0; at < line.length; at += 1) {
    if (line[at] === ' ') columns += 1;
    else if (line[at] === '\t') columns += 4 - (columns % 4);
    else break;
  }
  return columns;
};

const startsOther = (line: string): boolean =>
  SPECIAL.test(line) &&
  (HEADING.test(line) || FENCE.test(line) || FORMULA.test(line) || (RULE.test(line) && !/^\s*-/.test(line)));

/** Blocks of the lines read so far; `open` is the one the next line may belong to. */
class Reading {
  constructor(
    public done: Draft[] = [],
    public open: Draft | null = null,
  ) {}

  read(line: string, at: number): void {
    const block = this.open;
    if (!block) this.#begin(line, at);
    else if (block.until) this.#inside(block, line, at);
    else if (block.kind === 'table') this.#table(block, line, at);
    else if (block.kind === 'list') this.#list(block, line, at);
    else this.#text(block, line, at);
  }

  #take(block: Draft, line: string, at: number): void {
    block.line = line;
    block.lineAt = at;
    block.endBefore = block.end;
    block.afterBlank = isBlank(line);
    if (!block.afterBlank || block.until) block.end = at + line.length;
  }

  #close(): void {
    if (this.open) this.done.push(this.open);
    this.open = null;
  }

  #next(line: string, at: number): void {
    this.#close();
    this.#begin(line, at);
  }

  #begin(line: string, at: number): void {
    if (isBlank(line)) return;
    const block: Draft = {
      kind: 'text',
      at,
      end: at + line.length,
      cuts: [],
      line,
      lineAt: at,
      endBefore: at,
      until: null,
      afterBlank: false,
      marker: '',
      column: 0,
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
      // Something after a closed formula, be it another one, makes the line ordinary text.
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
      this.#item(block, item);
    }
  }

  #item(block: Draft, [whole, indent = '', marker = '', gap = '']: RegExpExecArray): void {
    block.marker = marker.at(-1) ?? '';
    block.column = indent.length + marker.length + (gap.length > 4 || !gap ? 1 : columnsBefore(gap));
    if (!whole.trim()) block.column = 2;
  }

  #inside(block: Draft, line: string, at: number): void {
    // A formula never spans a blank line, so two stray dollar signs cannot swallow the rest of an answer.
    if (block.kind === 'formula' && isBlank(line)) {
      block.kind = 'text';
      return this.#close();
    }
    this.#take(block, line, at);
    if (block.until?.test(line)) this.#close();
  }

  #table(block: Draft, line: string, at: number): void {
    if (isBlank(line)) return this.#close();
    if (!startsWithBar(line)) {
      const isText = block.marker === '|' && !INNER_BAR.test(line);
      if (isText || startsOther(line) || QUOTE.test(line) || ITEM.test(line)) return this.#next(line, at);
    }
    if (at - block.at - (block.cuts.at(-1) ?? 0) >= TABLE_PIECE) block.cuts.push(at - block.at);
    this.#take(block, line, at);
  }

  #list(block: Draft, line: string, at: number): void {
    if (isBlank(line)) return this.#take(block, line, at);
    const indent = columnsBefore(line);
    if (indent >= block.column) return this.#take(block, line, at);
    const item = RULE.test(line) ? null : ITEM.exec(line);
    if (item) {
      if (item[2]?.at(-1) !== block.marker) return this.#next(line, at);
      if (at - block.at - (block.cuts.at(-1) ?? 0) >= LIST_PIECE) block.cuts.push(at - block.at);
      this.#item(block, item);
      return this.#take(block, line, at);
    }
    if (block.afterBlank || startsOther(line) || RULE.test(line) || QUOTE.test(line))
      return this.#next(line, at);
    this.#take(block, line, at);
  }

  #text(block: Draft, line: string, at: number): void {
    if (block.indented) {
      if (isBlank(line) || INDENTED.test(line)) return this.#take(block, line, at);
      return this.#next(line, at);
    }
    if (isBlank(line)) return this.#close();
    if (at - block.at > LONGEST_TEXT) return this.#next(line, at);
    if (isTableStart(block.line, line)) return this.#take(this.#tableFromLastLine(block), line, at);
    if (SPECIAL.test(line) && (startsOther(line) || INTERRUPTING_ITEM.test(line) || HIDDEN.test(line)))
      return this.#next(line, at);
    this.#take(block, line, at);
  }

  /** The line that looked like text was a table's header; what stood above it stays text. */
  #tableFromLastLine(block: Draft): Draft {
    const { line, lineAt } = block;
    let table = block;
    if (lineAt > block.at) {
      block.end = block.endBefore;
      this.done.push(block);
      table = { ...block, at: lineAt, end: lineAt + line.length };
      this.open = table;
    }
    table.kind = 'table';
    table.marker = startsWithBar(line) ? '|' : '';
    return table;
  }

  /** A table whose header or delimiter is still being written shows as a table, not as a line of bars. */
  expectTable(): void {
    const block = this.open;
    if (block?.kind !== 'text' || block.until || block.indented || !startsWithBar(block.line)) return;
    this.#tableFromLastLine(block);
  }
}

const toBlock = ({ kind, at, end, cuts }: Draft, text: string, open: boolean): Block => ({
  kind,
  at,
  source: text.slice(at, end),
  cuts: cuts.filter((cut) => cut < end - at),
  open,
});

/** A bar alone may become a table's delimiter or its next row: nothing to show yet. */
const BARE_BAR = /^ {0,3}\|[\s:]*$/;

/** Splits a text that grows. Text that is not the former one continued is read from the start. */
export class BlockSplitter {
  #text = '';
  #foreignBreaks = false;
  #read = 0;
  #reading = new Reading();
  /** Blocks that can no longer change; the same array while it only grows. */
  settled: Block[] = [];

  /** Reads on and returns the blocks at the end that may still change. */
  update(content: string): Block[] {
    // Comparing whole strings is many times quicker than `startsWith`.
    const continued = !this.#foreignBreaks && content.slice(0, this.#text.length) === this.#text;
    if (!continued || content.includes('\r', this.#text.length)) this.#foreignBreaks = content.includes('\r');
    const text = this.#foreignBreaks ? content.replace(/\r\n?/g, '\n') : content;
    if (!continued && !text.startsWith(this.#text)) {
      this.#read = 0;
      this.#reading = new Reading();
      this.settled = [];
    }
    this.#text = text;
    for (let end = text.indexOf('\n', this.#read); end >= 0; end = text.indexOf('\n', this.#read)) {
      this.#reading.read(text.slice(this.#read, end), this.#read);
      this.#read = end + 1;
    }
    for (const draft of this.#reading.done.splice(0)) this.settled.push(toBlock(draft, text, false));

    // The last line may still grow, so it is read on a copy.
    const open = this.#reading.open;
    const trial = new Reading([], open && { ...open, cuts: [...open.cuts] });
    const line = text.slice(this.#read);
    if (line && (open?.until || !BARE_BAR.test(line))) trial.read(line, this.#read);
    trial.expectTable();
    const tail = trial.done.map((draft) => toBlock(draft, text, false));
    return trial.open ? [...tail, toBlock(trial.open, text, true)] : tail;
  }
}
