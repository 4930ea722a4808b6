import { PRODUCT } from './emphasis-cjk';
import { maskFormulas } from './formula-syntax';

/** Code and addresses, where a backslash would be one more sign. */
const VERBATIM =
  /^ *(`{3,}|~{3,})[\s\S]*?(?:\n *\1|(?![\s\S]))|(`+)(?!`)[\s\S]*?(?<!`)\2(?!`)|(?:https?:\/\/|www\.)[^\s<>)]+/gm;

/**
 * A markdown text for programs that know the usual rules only: they would take the signs of "60*40*30 cm", "3~5 天，5~8 箱"
 * and "10$-20$" for marks, and leave them out.
 */
export function forConverters(markdown: string): string {
  const marks = maskFormulas(markdown.replaceAll(VERBATIM, (part) => 'a'.repeat(part.length)));
  const masked = marks.replaceAll(PRODUCT, '\0');
  return markdown.replaceAll(/(?<!\\)(?:\*|\$|(?<!~)~(?!~))/g, (sign, at: number) =>
    masked[at] === (sign === '*' ? '\0' : sign) ? `\\${sign}` : sign,
  );
}
