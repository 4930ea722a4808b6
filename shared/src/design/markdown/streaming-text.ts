import { NO_LINKS, readDefinitions, type Links } from './parse';
import { BlockSplitter, type Block } from './split-blocks';

/** Neighbouring blocks that are drawn and laid out together; a full one never changes again. */
export interface Group {
  blocks: readonly Block[];
  full: boolean;
}
export interface Snapshot {
  /** The groups, several at a time; only the last chapter changes while text is added. */
  chapters: readonly (readonly Group[])[];
  links: Links;
}

const GROUP_SIZE = 2500;
const GROUP_BLOCKS = 10;
const CHAPTER_GROUPS = 8;

const sameLinks = (one: Links, other: Links): boolean => {
  if (one === other) return true;
  const labels = Object.keys(one);
  return (
    labels.length === Object.keys(other).length &&
    labels.every(
      (label) => one[label]?.href === other[label]?.href && one[label]?.title === other[label]?.title,
    )
  );
};

/** A text that may still be arriving, as groups of blocks that keep their identity while it grows. */
export class StreamingText {
  #splitter = new BlockSplitter();
  #seen: readonly Block[] = [];
  #count = 0;
  #chapters: Group[][] = [];
  #groups: Group[] = [];
  #filling: Block[] = [];
  #size = 0;
  #defined: Links = NO_LINKS;
  #links: Links = NO_LINKS;

  read(text: string): Snapshot {
    const tail = this.#splitter.update(text);
    const { settled } = this.#splitter;
    if (settled !== this.#seen) {
      this.#seen = settled;
      this.#count = 0;
      this.#chapters = [];
      this.#groups = [];
      this.#filling = [];
      this.#size = 0;
      this.#defined = NO_LINKS;
    }
    for (; this.#count < settled.length; this.#count += 1) {
      const block = settled[this.#count];
      if (block) this.#settle(block);
    }

    let links = this.#defined;
    const groups = [...this.#groups];
    let filling = [...this.#filling];
    let size = this.#size;
    for (const block of tail) {
      if (block.kind === 'text') links = merge(links, readDefinitions(block.source));
      filling.push(block);
      size += block.source.length;
      if (block.open || !isFull(filling, size)) continue;
      groups.push({ blocks: filling, full: true });
      filling = [];
      size = 0;
    }
    if (filling.length) groups.push({ blocks: filling, full: false });
    if (!sameLinks(links, this.#links)) this.#links = links;
    const chapters = [...this.#chapters];
    for (let at = 0; at < groups.length; at += CHAPTER_GROUPS)
      chapters.push(groups.slice(at, at + CHAPTER_GROUPS));
    return { chapters, links: this.#links };
  }

  #settle(block: Block): void {
    if (block.kind === 'text') this.#defined = merge(this.#defined, readDefinitions(block.source));
    this.#filling.push(block);
    this.#size += block.source.length;
    if (!isFull(this.#filling, this.#size)) return;
    this.#groups.push({ blocks: this.#filling, full: true });
    this.#filling = [];
    this.#size = 0;
    if (this.#groups.length < CHAPTER_GROUPS) return;
    this.#chapters.push(this.#groups);
    this.#groups = [];
  }
}

const isFull = (blocks: readonly Block[], size: number): boolean =>
  size >= GROUP_SIZE || blocks.length >= GROUP_BLOCKS;

/** The first definition of a name holds. */
const merge = (known: Links, added: Links): Links =>
  added === NO_LINKS ? known : Object.assign(Object.create(null) as Links, added, known);
