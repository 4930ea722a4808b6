import { NO_LINKS, readDefinitions, type Links } from './parse';
import { BlockSplitter, type Block } from './split-blocks';

/** Adjacent blocks that are rendered and laid out together. */
export interface Group {
  blocks: readonly Block[];
  /** A full group never changes; the text continues in the next one. */
  isFull: boolean;
}
export interface Snapshot {
  /** Groups, combined into chapters; only the last chapter changes while the text grows. */
  chapters: readonly (readonly Group[])[];
  links: Links;
}

const GROUP_SIZE = 2500;
const GROUP_BLOCKS = 10;
const CHAPTER_GROUPS = 8;

const areLinksEqual = (one: Links, other: Links): boolean => {
  if (one === other) return true;
  const labels = Object.keys(one);
  return (
    labels.length === Object.keys(other).length &&
    labels.every(
      (label) => one[label]?.href === other[label]?.href && one[label]?.title === other[label]?.title,
    )
  );
};

/**
 * Splits a growing text into groups of blocks. Finished groups keep their identity, so that they do not render again.
 */
export class StreamingText {
  #splitter = new BlockSplitter();
  #settledBlocks: readonly Block[] = [];
  /** The number of settled blocks that were already added to a group. */
  #count = 0;
  #chapters: Group[][] = [];
  #groups: Group[] = [];
  /** The blocks and text length of the group that is not full yet. */
  #currentBlocks: Block[] = [];
  #currentSize = 0;
  /** Link definitions in settled blocks. */
  #settledLinks: Links = NO_LINKS;
  #links: Links = NO_LINKS;

  read(text: string): Snapshot {
    const tail = this.#splitter.update(text);
    const { settled } = this.#splitter;
    if (settled !== this.#settledBlocks) {
      this.#settledBlocks = settled;
      this.#count = 0;
      this.#chapters = [];
      this.#groups = [];
      this.#currentBlocks = [];
      this.#currentSize = 0;
      this.#settledLinks = NO_LINKS;
    }
    for (; this.#count < settled.length; this.#count += 1) {
      const block = settled[this.#count];
      if (block) this.#settle(block);
    }

    let links = this.#settledLinks;
    const groups = [...this.#groups];
    let blocks = [...this.#currentBlocks];
    let size = this.#currentSize;
    for (const block of tail) {
      if (block.kind === 'text') links = merge(links, readDefinitions(block.source));
      blocks.push(block);
      size += block.source.length;
      if (block.isOpen || !fillsGroup(blocks, size)) continue;
      groups.push({ blocks, isFull: true });
      blocks = [];
      size = 0;
    }
    if (blocks.length) groups.push({ blocks, isFull: false });
    if (!areLinksEqual(links, this.#links)) this.#links = links;
    const chapters = [...this.#chapters];
    for (let index = 0; index < groups.length; index += CHAPTER_GROUPS)
      chapters.push(groups.slice(index, index + CHAPTER_GROUPS));
    return { chapters, links: this.#links };
  }

  #settle(block: Block): void {
    if (block.kind === 'text') this.#settledLinks = merge(this.#settledLinks, readDefinitions(block.source));
    this.#currentBlocks.push(block);
    this.#currentSize += block.source.length;
    if (!fillsGroup(this.#currentBlocks, this.#currentSize)) return;
    this.#groups.push({ blocks: this.#currentBlocks, isFull: true });
    this.#currentBlocks = [];
    this.#currentSize = 0;
    if (this.#groups.length < CHAPTER_GROUPS) return;
    this.#chapters.push(this.#groups);
    this.#groups = [];
  }
}

const fillsGroup = (blocks: readonly Block[], size: number): boolean =>
  size >= GROUP_SIZE || blocks.length >= GROUP_BLOCKS;

/** The first definition of a name takes precedence. */
const merge = (earlier: Links, added: Links): Links =>
  added === NO_LINKS ? earlier : Object.assign(Object.create(null) as Links, added, earlier);
