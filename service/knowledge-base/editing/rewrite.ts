/** What a page's text becomes when the assistant is asked to change it. */

/** As it reads on the page: without the signs of markdown, and without blanks. */
const read = (markdown: string): string =>
  markdown
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s*(?:[#>-]+|\d+\.)\s+/gm, '')
    .replace(/[*_`|\s]/g, '');

function shortened(text: string): string {
  const pieces = text.match(/[^，。；]+[，。；]?/g) ?? [];
  if (pieces.length < 2) return text;
  const kept = pieces.slice(0, Math.ceil(pieces.length / 2)).join('');
  return `${kept.replace(/[，。；]$/, '')}。`;
}

function changed(text: string, wish: string): string {
  const [, replacement] = /(?:改成|改为|换成)\s*[「“"](.+?)[」”"]/.exec(wish) ?? [];
  if (replacement) return replacement;
  if (/删/.test(wish)) return '';
  const result = /短|精简|压/.test(wish) ? shortened(text) : text;
  return result === text ? `${text}\n\n（已按要求调整：${wish.replaceAll('\n', ' ')}）` : result;
}

/** Changes the passage, or the second paragraph where none was quoted. */
export function rewritten(markdown: string, passage: string, wish: string): string {
  if (passage && markdown.includes(passage)) return markdown.replace(passage, () => changed(passage, wish));
  const blocks = markdown.trimEnd().split('\n\n');
  const paragraphs = blocks.filter((block) => !/^(?:#|\||```)/.test(block));
  const [firstLine = ''] = passage.split('\n');
  const target = passage
    ? blocks.find((block) => read(block).includes(read(firstLine)))
    : (paragraphs[1] ?? paragraphs[0]);
  if (target === undefined) return `${markdown.trimEnd()}\n\n${wish}\n`;
  const at = blocks.indexOf(target);
  return `${blocks.with(at, changed(target, wish)).filter(Boolean).join('\n\n')}\n`;
}
