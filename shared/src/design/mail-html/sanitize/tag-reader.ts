/**
 * Parses tags like a browser: ">" inside of a quoted value does not end the tag. Reads forward only, in linear time;
 * regular expressions would take quadratic time for a mail with many unclosed brackets.
 */
export interface TagAttribute {
  /** Lower-cased. */
  name: string;
  /** The raw value without quotes; undefined for an attribute without a value. */
  value: string | undefined;
  /** Includes preceding spaces and slashes. */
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

function execAt(pattern: RegExp, text: string, position: number): RegExpExecArray {
  pattern.lastIndex = position;
  return pattern.exec(text) as RegExpExecArray;
}

/** Parses the opening tag at `start`. An unclosed tag extends to the end of the text. */
export function readOpeningTag(html: string, start: number): Tag {
  const attributes: TagAttribute[] = [];
  execAt(TAG_NAME, html, start);
  let position = TAG_NAME.lastIndex;
  while (position < html.length) {
    const begin = position;
    const [, , name, equals] = execAt(NAME, html, position);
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
        value = execAt(UNQUOTED, html, position)[0];
        position = UNQUOTED.lastIndex;
      }
    }
    attributes.push({ name: name.toLowerCase(), value, start: begin, end: position });
  }
  return { end: html.length, closed: false, attributes };
}

/** The end position of the tag or similar that starts at `start`; -1 if there is no ">". */
export function tagEnd(html: string, start: number): number {
  const nearest = html.indexOf('>', start);
  if (nearest < 0) return -1;
  return /[a-z]/i.test(html[start + 1] ?? '') ? readOpeningTag(html, start).end : nearest + 1;
}

/** Replaces each tag that `opening` (a global pattern) matches by the result of `rewrite`. */
export function rewriteTags(
  html: string,
  opening: RegExp,
  rewrite: (tag: string, end: number) => string | { text: string; end: number },
): string {
  let result = '';
  let done = 0;
  opening.lastIndex = 0;
  for (let match = opening.exec(html); match; match = opening.exec(html)) {
    const end = tagEnd(html, match.index);
    if (end < 0) break;
    const replacement = rewrite(html.slice(match.index, end), end);
    const next = typeof replacement === 'string' ? { text: replacement, end } : replacement;
    result += html.slice(done, match.index) + next.text;
    done = next.end;
    opening.lastIndex = done;
  }
  return result + html.slice(done);
}
