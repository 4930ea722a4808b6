const BLOCK =
  /<(?:p|div|h[1-6]|[uod]l|li|d[td]|pre|blockquote|table|hr|img|center|address|section|article|header|footer|main)\b/i;

const LIST = /^\s*<([uo])l\b[\s\S]*<\/li>\s*<li\b[\s\S]*<\/\1l>\s*$/i;

/**
 * The engine drops the blank at either end of what is pasted, except from its own text, which it does not know again once
 * that was cleaned: a word that is moved would join its neighbour.
 */
export function keepBlanks(pasted: string, html: string): string {
  if (!html || html.includes('data-pm-slice=')) return html;
  const [, own] = /\bdata-pm-slice="([^"]*)"/.exec(pasted) ?? [];
  if (own) return html.replace(/^<\w+/, `$& data-pm-slice="${own}"`);
  // Its first item would become a part of the line before it, and what follows a part of the last one.
  if (LIST.test(html)) return html.replace(/<\w+/, '$& data-pm-slice="0 0 []"');
  return BLOCK.test(html) ? html : `<p data-pm-slice="1 1 []">${html.replace(/\s+/g, ' ')}</p>`;
}
