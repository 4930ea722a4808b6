import { positionOf, quotedIn } from '../../edit-requests/read-request';

/** A part of a page, by its position in the markdown. */
export interface Part {
  start: number;
  end: number;
}
interface Section extends Part {
  title: string;
  level: number;
  /** Where its text begins, after the heading. */
  body: number;
}

/** The visible text, without markdown and blanks. */
const visibleText = (markdown: string): string =>
  markdown
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s*(?:[#>-]+|\d+\.)\s+/gm, '')
    .replace(/[*_`|\s]/g, '');

const partsMatching = (markdown: string, pattern: RegExp, { start, end }: Part): Part[] =>
  [...markdown.slice(start, end).matchAll(pattern)].map(({ 0: text, index }) => ({
    start: start + index,
    end: start + index + text.length,
  }));

const BLOCK = /[^\n](?:[^\n]|\n(?!\s*\n|$))*/g;
/** Paragraphs and lists, without headings, tables and code. */
export const paragraphsIn = (markdown: string, area: Part): Part[] =>
  partsMatching(markdown, BLOCK, area).filter(
    ({ start, end }) => !/^\s*(?:#|\||```|!\[)/.test(markdown.slice(start, end)),
  );
export const entriesIn = (markdown: string, area: Part): Part[] =>
  partsMatching(markdown, /^(?:[-*]|\d+\.) .*$/gm, area);

const wholePage = (markdown: string): Part => ({ start: 0, end: markdown.length });

function sectionsOf(markdown: string): Section[] {
  const headings = [...markdown.matchAll(/^(#{2,6}) +(.+)$/gm)].map(
    ({ 0: line, 1: signs = '', 2: title = '', index }) => ({
      start: index,
      body: index + line.length,
      title: title.trim(),
      level: signs.length,
    }),
  );
  return headings.map((heading, index) => ({
    ...heading,
    end: headings.slice(index + 1).find(({ level }) => level <= heading.level)?.start ?? markdown.length,
  }));
}

/** The section that a request names, by its title or its number. */
export function sectionNamed(markdown: string, request: string): Section | undefined {
  const sections = sectionsOf(markdown);
  const position = positionOf(request, '章|节|部分');
  if (position !== undefined) return sections.filter(({ level }) => level === 2).at(position);
  const quoted = quotedIn(request);
  return sections.find(({ title }) =>
    quoted ? title.includes(quoted) : title.length > 1 && request.includes(title),
  );
}

/** The quoted passage, or the paragraph that contains it. */
function findPassage(markdown: string, passage: string): Part | undefined {
  const start = markdown.indexOf(passage);
  if (start >= 0) return { start, end: start + passage.length };
  const words = visibleText(passage.split('\n')[0] ?? '');
  return partsMatching(markdown, BLOCK, wholePage(markdown)).find((block) =>
    visibleText(markdown.slice(block.start, block.end)).includes(words),
  );
}

/** What a request speaks of: the quoted passage, a paragraph, an entry or a section; undefined when it names none. */
export function partNamed(markdown: string, passage: string, request: string): Part | undefined {
  if (passage) return findPassage(markdown, passage);
  const section = sectionNamed(markdown, request);
  const area = section ? { start: section.body, end: section.end } : wholePage(markdown);
  const [paragraph, entry] = [positionOf(request, '自然段|段'), positionOf(request, '条|项|点')];
  if (paragraph !== undefined) return paragraphsIn(markdown, area).at(paragraph);
  if (entry !== undefined) return entriesIn(markdown, area).at(entry);
  return section;
}

/** Replaces a part. An empty text removes it, with its line or its paragraph. */
export function replacePart(markdown: string, { start, end }: Part, text: string): string {
  const [before, after] = [markdown.slice(0, start), markdown.slice(end)];
  const isWholeLine = /(?:^|\n)(?:(?:[-*]|\d+\.) )?$/.test(before) && /^(?:\n|$)/.test(after);
  if (text || !isWholeLine) return before + text + after;
  const page = before.replace(/(?:[-*]|\d+\.) $/, '');
  return /(?:^|\n\n)$/.test(page) && /^(?:\n\n|\n?$)/.test(after)
    ? `${`${page.trimEnd()}\n\n${after.trimStart()}`.trim()}\n`
    : page + after.slice(1);
}
