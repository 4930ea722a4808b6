import { decodeEntities } from './named-entities';

/** Converts mail HTML to plain text: removes tags, decodes entities, collapses spaces and preserves line breaks. */
export function htmlToDisplayText(html: string): string {
  let text = '';
  let done = 0;
  for (let start = html.indexOf('<'); start >= 0; start = html.indexOf('<', done)) {
    const end = html.indexOf('>', start);
    if (end < 0) break;
    text += html.slice(done, start);
    done = end + 1;
  }
  const lines = decodeEntities(text + html.slice(done))
    .split(/\r\n?|\n/)
    .map((line) => line.replace(/\s+/g, ' ').trimEnd());
  const first = lines.findIndex(Boolean);
  return first < 0 ? '' : lines.slice(first, lines.findLastIndex(Boolean) + 1).join('\n');
}
