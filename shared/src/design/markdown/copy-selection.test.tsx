import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const TABLE =
  '| 公司 | HS | 州 | 天 |\n|---|---|---|---|\n| [Nordlux](https://n.example) | 070310 | | 3-5 |\n\n后文';

/**
 * Copies the range between two texts and returns the HTML on the clipboard; '' if the browser's default copy applies.
 */
function copied(from: string, to: string, content = TABLE): string {
  const { container } = render(<StreamMarkdownWrapper content={content} isVerySmallScreen={false} />);
  const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  const found = new Map<string, Text>();
  while (texts.nextNode()) found.set((texts.currentNode as Text).data, texts.currentNode as Text);
  const [start, end] = [found.get(from), found.get(to)] as [Text, Text];
  getSelection()?.setBaseAndExtent(start, 0, end, end.length);
  const board: Record<string, string> = {};
  const setData = (type: string, data: string) => void (board[type] = data);
  fireEvent.copy(start.parentElement as Element, { clipboardData: { setData } });
  return board['text/html'] ?? '';
}

test('copied text does not contain the styles of the client', () => {
  const mail = 'Hi **Ann**,\n\n- CE\n- RoHS\n\nRegards\nLin';
  expect(copied('Ann', 'Lin', mail)).toBe(
    '<p><strong>Ann</strong>,</p><ul><li>CE</li><li>RoHS</li></ul><p>Regards<br>Lin</p>',
  );
  expect(copied('CE', 'RoHS', mail)).toBe('<ul><li>CE</li><li>RoHS</li></ul>');
  expect(copied('One', 'Two', '- [x] One\n- [ ] Two\n\nEnd')).toContain('<li>☐ Two</li>');
});

test('a long table, rendered in pieces, is copied as one', () => {
  const rows = '| Green Pump | 越南 |\n'.repeat(150);
  const box = document.createElement('div');
  box.innerHTML = copied('前', '后', `前\n\n| 公司 | 国家 |\n|---|---|\n${rows}\n后`);
  expect(Array.from(box.querySelectorAll('table'), (table) => table.rows.length)).toEqual([151]);
});

test('copying without a selection does not change the clipboard', () => {
  const { container } = render(<StreamMarkdownWrapper content="Hi" isVerySmallScreen={false} />);
  const text = container.querySelector('p')!;
  getSelection()?.collapse(text, 0);
  expect(fireEvent.copy(text, { clipboardData: { setData: () => {} } })).toBe(true);
});

test('copied cells keep their column and row spans', () => {
  const table = `前\n\n<table><tr><td rowspan="2">灯</td><td colspan="2">100</td></tr><tr><td>a</td><td>b</td></tr></table>\n\n后`;
  for (const content of [table, table.replace('100', '3-5')]) {
    const box = document.createElement('div');
    box.innerHTML = copied('前', '后', content);
    const spans = Array.from(box.querySelectorAll('td'), ({ rowSpan, colSpan }) => [rowSpan, colSpan]);
    expect(spans).toEqual([[2, 1], [1, 2], [1, 1], [1, 1]]); // prettier-ignore
  }
});

test('copied rows keep codes, ranges and links in a spreadsheet', () => {
  const box = document.createElement('div');
  box.innerHTML = copied('HS', '3-5');
  expect(Array.from(box.querySelectorAll('tr'), ({ cells }) => cells.length)).toEqual([4, 4]);
  expect(Array.from(box.querySelectorAll('td[style]'), (cell) => cell.textContent)).toEqual([
    '070310',
    '3-5',
  ]);
  expect(box.querySelector('a')?.getAttribute('href')).toBe('https://n.example');

  expect(copied('070310', '3-5').match(/<td/g)).toHaveLength(3);
  // A single cell uses the default copy.
  expect(copied('070310', '070310')).toBe('');
  box.innerHTML = copied('HS', '后文');
  expect(Array.from(box.querySelectorAll('td[style]'), (cell) => cell.textContent)).toEqual([
    '070310',
    '3-5',
  ]);
  expect(box.querySelector('p')?.textContent).toBe('后文');
});
