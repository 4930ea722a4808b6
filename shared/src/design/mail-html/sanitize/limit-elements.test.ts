import { expect, it } from 'vitest';
import { limitElements } from './limit-elements';
import { sanitizeEmailHtml } from './sanitize-email-html';

const wordsOf = (html: string) => html.replace(/<[^>]*>/g, ' ').match(/\S+/g);
const countTags = (html: string) => html.match(/<[a-z]/g)?.length ?? 0;

it.each([
  ['unclosed tags', `${'<b>'.repeat(100_000)}a`, 200],
  ['nested quotes', `${'<blockquote>a'.repeat(5000)}${'</blockquote>b'.repeat(5000)}`, 200],
  ['nested lists', '<ul><li>a'.repeat(5000), 5200],
  ['lines', 'a<br>'.repeat(100_000), 30_000],
])('limits %s, but not their words', (_, html, most) => {
  const limited = limitElements(html);
  expect(countTags(limited)).toBeLessThanOrEqual(most);
  expect(wordsOf(limited)).toEqual(wordsOf(html));
  expect(wordsOf(sanitizeEmailHtml(html))).toEqual(wordsOf(html));
});

it('leaves long mails and threads of many replies as they are', () => {
  const row = '<tr><td style="color:red"><p>Hinge 100 × 50<br>in stock</td><td>12</td></tr>';
  const reply = (depth: number): string =>
    depth ? `<div>Hello<blockquote type="cite">${reply(depth - 1)}</blockquote></div>` : '';
  for (const html of [`<table>${row.repeat(2500)}</table>`, reply(80)])
    expect(limitElements(html)).toBe(html);
});
