import { slugifyHeading } from '@/design/values/heading-id';

/** One entry of the table of contents. */
export interface ReportHeading {
  /** Rarely two entries share one ("A 2" and the second "A"), so identify an entry by its index. */
  id: string;
  level: number;
  text: string;
}

const FENCE = /^\s*(```|~~~)/;

/** Removes inline markdown marks from a heading. */
const stripInlineMarkdown = (text: string): string =>
  text
    .replaceAll(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replaceAll(/[*_~`]/g, '')
    .trim();

/** Parses a heading of the form "## Text" ("ATX" in markdown); inline marks stay in the text. */
function parseAtxHeading(line: string): { level: number; text: string } | null {
  const [, marks, rest = ''] = /^ {0,3}(#{1,6})(?=[ \t]|$)(.*)$/.exec(line) ?? [];
  if (!marks) return null;
  // A closing run of "#" counts only after a space.
  const text = ` ${rest.trim()}`.replace(/[ \t]#+$/, '').trim();
  return text ? { level: marks.length, text } : null;
}

/** Lists the headings of a report in order, without those in code blocks. */
export function parseFileReportHeadings(markdown: string | null | undefined): ReportHeading[] {
  const headings: ReportHeading[] = [];
  const counts = new Map<string, number>();
  let fence: string | undefined;
  for (const line of (markdown ?? '').split(/\r\n?|\n/)) {
    const mark = FENCE.exec(line)?.[1];
    if (mark) {
      if (fence === undefined) fence = mark;
      else if (fence === mark) fence = undefined;
      continue;
    }
    const heading = fence === undefined ? parseAtxHeading(line) : null;
    const text = stripInlineMarkdown(heading?.text ?? '');
    if (!heading || !text) continue;
    const slug = slugifyHeading(text);
    const count = (counts.get(slug) ?? 0) + 1;
    counts.set(slug, count);
    headings.push({ id: count === 1 ? slug : `${slug}-${count}`, level: heading.level, text });
  }
  return headings;
}
