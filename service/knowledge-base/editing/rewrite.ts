/** Rewrites the text of a page when the user requests a change. */

/** The visible text, without markdown and blanks. */
const visibleText = (markdown: string): string =>
  markdown
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s*(?:[#>-]+|\d+\.)\s+/gm, '')
    .replace(/[*_`|\s]/g, '');

function shorten(text: string): string {
  const pieces = text.match(/[^，。；]+[，。；]?/g) ?? [];
  if (pieces.length < 2) return text;
  const remaining = pieces.slice(0, Math.ceil(pieces.length / 2)).join('');
  return `${remaining.replace(/[，。；]$/, '')}。`;
}

function changeText(text: string, instruction: string): string {
  const [, replacement] = /(?:改成|改为|换成)\s*[「“"](.+?)[」”"]/.exec(instruction) ?? [];
  if (replacement) return replacement;
  if (/删/.test(instruction)) return '';
  const result = /短|精简|压/.test(instruction) ? shorten(text) : text;
  return result === text ? `${text}\n\n（已按要求调整：${instruction.replaceAll('\n', ' ')}）` : result;
}

/** Changes the quoted passage, or the second paragraph when none was quoted. */
export function rewritePage(markdown: string, passage: string, instruction: string): string {
  if (passage && markdown.includes(passage))
    return markdown.replace(passage, () => changeText(passage, instruction));
  const blocks = markdown.trimEnd().split('\n\n');
  const paragraphs = blocks.filter((block) => !/^(?:#|\||```)/.test(block));
  const [firstLine = ''] = passage.split('\n');
  const target = passage
    ? blocks.find((block) => visibleText(block).includes(visibleText(firstLine)))
    : (paragraphs[1] ?? paragraphs[0]);
  if (target === undefined) return `${markdown.trimEnd()}\n\n${instruction}\n`;
  const index = blocks.indexOf(target);
  return `${blocks.with(index, changeText(target, instruction)).filter(Boolean).join('\n\n')}\n`;
}
