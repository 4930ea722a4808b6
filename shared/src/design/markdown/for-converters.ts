import { PRODUCT } from './emphasis-cjk';
import { maskFormulas } from './formula-syntax';
import { isTableStart, startsWithBar } from './table-row';
import { isTag } from './tags';

/** Code and addresses, where a backslash would be one more sign. */
const VERBATIM =
  /^ *(`{3,}|~{3,})[\s\S]*?(?:\n *\1|(?![\s\S]))|(`+)(?!`)[\s\S]*?(?<!`)\2(?!`)|(?:https?:\/\/|www\.)[^\s<>)]+/gm;

const RULE = /^ {0,3}(?:-{2,}|={2,}|\*{3,}|_{3,}) *$/;
const HEADING = /^#{1,6} /;
const BLOCK = /^ {0,3}(?:>|(?:[-*+]|1[.)]) )/;
const ITEM = /^ *(?:[-*+]|\d+[.)]) /;
/** Text that belongs to no list, table or other block. */
const PLAIN_LINE = /^(?!\d+[.)] |[-*+] |[#>|<])\S/;

/**
 * The client draws every end of a line; others read it as a blank, unless two blanks stand before it. Some of them see
 * a list, a heading or a table only below an empty line.
 */
function lineEnd(markdown: string, at: number): string {
  const from = markdown.lastIndexOf('\n', at - 1) + 1;
  const line = at > from ? markdown.slice(from, at) : '';
  const [next = '', third = ''] = markdown.slice(at + 1, at + 2000).split('\n', 2);
  if (!line.trim() || !next.trim() || RULE.test(line) || RULE.test(next)) return '\n';
  if (HEADING.test(next)) return '\n\n';
  if (BLOCK.test(next) || isTableStart(next, third)) return PLAIN_LINE.test(line) ? '\n\n' : '\n';
  if (ITEM.test(next) && !PLAIN_LINE.test(line)) return '\n';
  return /^#|[|\\]\s*$| {2}$/.test(line) || startsWithBar(next) ? '\n' : '  \n';
}

const OUTSIDE = /^<(?:[a-z][a-z\d+.-]+:|[^\s@<>]+@)/i;
/** "<Name>", which others take for a tag and leave out. */
const isPlaceholder = (text: string): boolean => {
  const [tag] = /^<\/?[a-z][^<>]*>/i.exec(text) ?? [];
  return tag !== undefined && !isTag(tag) && !OUTSIDE.test(tag);
};

/**
 * A markdown text for programs that know the usual rules only: they would take the signs of "60*40*30 cm", "3~5 天，5~8 箱",
 * "10$-20$" and "<Name>" for marks, and leave them out. Its lines stay apart.
 */
export function forConverters(text: string): string {
  const markdown = text.replaceAll('\r\n', '\n');
  const marks = maskFormulas(markdown.replaceAll(VERBATIM, (part) => 'a'.repeat(part.length)));
  const masked = marks.replaceAll(PRODUCT, '\0');
  return markdown.replaceAll(/(?<!\\)(?:\*|\$|<|(?<!~)~(?!~))|\n/g, (sign, at: number) => {
    if (masked[at] !== (sign === '*' ? '\0' : sign)) return sign;
    if (sign === '\n') return lineEnd(markdown, at);
    return sign === '<' && !isPlaceholder(markdown.slice(at, at + 200)) ? sign : `\\${sign}`;
  });
}
