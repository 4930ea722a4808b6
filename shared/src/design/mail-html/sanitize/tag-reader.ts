/**
 * Reads tags the way a browser does: a ">" inside a quoted value does not end the tag. All of it goes by position
 * and forward only, so that a mail made of unclosed brackets cannot freeze the window as patterns would.
 */
export interface TagAttribute {
  /** Lower-cased. */
  name: string;
  /** As written, without its quotes; nothing for a name alone. */
  value: string | undefined;
  /** From the end of whatever stands before it, so blanks and slashes in front belong to it. */
  start: number;
  end: number;
}

export interface Tag {
  /** Position after its ">". */
  end: number;
  /** False when the text ends before the tag does. */
  closed: boolean;
  attributes: TagAttribute[];
}

const NAME = /([\s/]*)([^\s/>][^\s/>=]*)?(\s*=\s*)?/y;
const UNQUOTED = /[^\s>]*/y;
const TAG_NAME = /<[^\s/>]*/y;

function at(pattern: RegExp, text: string, position: number): RegExpExecArray {
  pattern.lastIndex = position;
  return pattern.exec(text) as RegExpExecArray;
}

/** The opening tag that begins at `start` with "<" and a letter; one that never ends reaches to the end of the text. */
export function readOpeningTag(html: string, start: number): Tag {
  const attributes: TagAttribute[] = [];
  at(TAG_NAME, html, start);
  let position = TAG_NAME.lastIndex;
  while (position < html.length) {
    const begin = position;
    const [, , name, equals] = at(NAME, html, position);
    position = NAME.lastIndex;
    if (name === undefined) {
      if (html[position] === '>') return { end: position + 1, closed: true, attributes };
      continue;
    }
    let value: string | undefined;
    if (equals !== undefined) {
      const quote = html[position];
      if (quote === '"' || quote === "'") {
        const closing = html.indexOf(quote, position + 1);
        if (closing < 0) break;
        value = html.slice(position + 1, closing);
        position = closing + 1;
      } else {
        value = at(UNQUOTED, html, position)[0];
        position = UNQUOTED.lastIndex;
      }
    }
    attributes.push({ name: name.toLowerCase(), value, start: begin, end: position });
  }
  return { end: html.length, closed: false, attributes };
}

/** Where any tag-like piece ends that begins with "<" at `start`; -1 when no ">" follows. */
export function tagEnd(html: string, start: number): number {
  const nearest = html.indexOf('>', start);
  if (nearest < 0) return -1;
  return /[a-z]/i.test(html[start + 1] ?? '') ? readOpeningTag(html, start).end : nearest + 1;
}

/** Walks over the tags that `opening` (a global pattern) finds and puts in place of each what `rewrite` answers. */
export function rewriteTags(
  html: string,
  opening: RegExp,
  rewrite: (tag: string, end: number) => string | { text: string; end: number },
): string {
  let result = '';
  let done = 0;
  opening.lastIndex = 0;
  for (let found = opening.exec(html); found; found = opening.exec(html)) {
    const end = tagEnd(html, found.index);
    if (end < 0) break;
    const answer = rewrite(html.slice(found.index, end), end);
    const next = typeof answer === 'string' ? { text: answer, end } : answer;
    result += html.slice(done, found.index) + next.text;
    done = next.end;
    opening.lastIndex = done;
  }
  return result + html.slice(done);
}
