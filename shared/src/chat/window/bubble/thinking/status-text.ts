import { splitTextByInterruptTags } from '@/conversation/interrupt-places';

// Parses the working steps that an answer writes into its status text.

/** Marks the end of the steps. */
const END = '+++';
/** The end mark, or the part of it that has arrived. */
const PARTIAL_END = /(?:^|\n)[^\S\n]*\+{1,3}\s*$/;
/** A tag that has only partly arrived: "<inter", "<interrupt index=", "</Content". */
const PARTIAL_TAG = /<(?:\/?[a-z]*|interrupt\s[^<>]*)$/i;
const TAGS = ['<interrupt ', '<contentmd>', '</contentmd>'];
const CONTENT_MD_COMPLETE_REGEX = /<contentmd>([\s\S]*?)<\/contentmd>/gi;
const CONTENT_MD_OPEN_TAG = '<ContentMd>';

export type StatusPart = { kind: 'timeline' | 'contentMd'; text: string };

interface TimelineStep {
  title: string;
  /** Progress lines; only the last one is shown. */
  progress: string[];
  /** Markdown. */
  detail: string;
}

export type TimelineRow =
  | { kind: 'markdown'; text: string }
  /** Position of a question; counts only the existing ones. */
  | { kind: 'question'; displayIndex: number }
  /** `currentProgress` is the last progress line of the step in progress, until it has a detail. */
  | { kind: 'step'; title: string; detail: string; currentProgress: string; isActive: boolean };

/**
 * Separates markdown blocks from the steps around them. A block without an end tag is still arriving and runs
 * to the end.
 */
function splitStatusByContentMd(status: string): StatusPart[] {
  const parts: StatusPart[] = [];
  const add = (kind: StatusPart['kind'], text: string) => {
    if (text.trim()) parts.push({ kind, text: kind === 'contentMd' ? text.trim() : text });
  };
  let from = 0;
  for (const match of status.matchAll(CONTENT_MD_COMPLETE_REGEX)) {
    add('timeline', status.slice(from, match.index));
    add('contentMd', match[1] ?? '');
    from = match.index + match[0].length;
  }
  const rest = status.slice(from);
  const open = rest.indexOf(CONTENT_MD_OPEN_TAG);
  add('timeline', open < 0 ? rest : rest.slice(0, open));
  if (open >= 0) add('contentMd', rest.slice(open + CONTENT_MD_OPEN_TAG.length));
  return parts;
}

/** Steps are separated by lines of three dashes. */
const splitTimelineSegments = (text: string): string[] =>
  text
    .split(/^[^\S\n]*---[^\S\n]*$/m)
    .map((step) => step.trim())
    .filter(Boolean);

function readStep(text: string): TimelineStep {
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const firstDetail = lines.findIndex((line) => line.startsWith('::'));
  const [title = '', ...progress] = firstDetail < 0 ? lines : lines.slice(0, firstDetail);
  const detail = firstDetail < 0 ? [] : lines.slice(firstDetail);
  return {
    title,
    progress,
    detail: detail
      .map((line) => line.replace(/^::/, ''))
      .filter(Boolean)
      .map((line) => `${line}\n`)
      .join(''),
  };
}

/** Finished as soon as there is an answer, or if the status is only the end mark. */
export const isStatusFinished = (status: string, hasAnswer: boolean): boolean =>
  hasAnswer || status.trim() === END;

const isWritten = ({ text }: { text: string }): boolean => text.trim() !== '';

const removePartialTag = (text: string): string =>
  text.replace(PARTIAL_TAG, (tag) =>
    TAGS.some((whole) => whole.startsWith(tag.toLowerCase()) || tag.toLowerCase().startsWith(whole))
      ? ''
      : tag,
  );

/** Returns the rows of the timeline. Rows are only appended, so their index identifies them. */
export function readTimeline(status: string, hasAnswer: boolean): TimelineRow[] {
  const finished = isStatusFinished(status, hasAnswer);
  const parts = splitStatusByContentMd(
    finished ? (status.split(END, 1)[0] ?? '') : removePartialTag(status.replace(PARTIAL_END, '')),
  );
  const lastTimeline = parts.findLast(({ kind }) => kind === 'timeline');
  return parts.flatMap((part) => {
    const pieces = splitTextByInterruptTags(part.text);
    const lastText = pieces.findLast((piece) => piece.kind === 'text' && isWritten(piece));
    return pieces.flatMap((piece): TimelineRow[] => {
      if (piece.kind === 'interrupt') return [{ kind: 'question', displayIndex: piece.displayIndex }];
      if (!isWritten(piece)) return [];
      if (part.kind === 'contentMd') return [{ kind: 'markdown', text: piece.text }];
      const steps = splitTimelineSegments(piece.text).map(readStep);
      return steps.map(({ title, progress, detail }, index) => {
        const isCurrent = !finished && index === steps.length - 1;
        return {
          kind: 'step',
          title,
          detail,
          currentProgress: isCurrent && !detail ? (progress.at(-1) ?? '') : '',
          isActive: isCurrent && part === lastTimeline && piece === lastText,
        };
      });
    });
  });
}
