import { scanTags, unescapeHtml } from './html-tree';

const PREVIEW_LENGTH = 300;

/** The beginning of a preserved row as text. */
export function rowPreview(row: string): string {
  let text = '';
  let done = 0;
  for (const { start, end } of scanTags(row)) {
    text += `${row.slice(done, start)} `;
    done = end;
  }
  return unescapeHtml((text + row.slice(done)).replace(/<!--[\s\S]*?-->/g, ' '))
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, PREVIEW_LENGTH);
}
