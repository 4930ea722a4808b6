import { expect, test } from 'vitest';
import { formattedHtml } from './formatted-html';

test('a copied answer keeps its formatting, contains formulas as text and no scripts', () => {
  const html = formattedHtml(
    '## 结论\n\n**可以合作** $a*b$<img src=x onerror=alert(1)>\n\n| 国家 |\n|---|\n| 德国 |\n\n[官网](javascript:alert(1)) [报价单](report/u-1/a.pdf)\n\n[样册](acme.example/a)\n\nDear <Name>,\nLi Wei',
  );
  expect(html).toContain('<h2>结论</h2>');
  expect(html).toContain('<strong>可以合作</strong> $a*b$');
  expect(html).toContain('<table border="1"');
  expect(html).toContain('Dear &lt;Name&gt;,<br>Li Wei');
  expect(html.match(/href="[^"]*"/g)).toEqual(['href="https://acme.example/a"']);
  expect(html).not.toMatch(/onerror|javascript:/);
});

test('copied tables and images have the same content as on the screen', () => {
  const html = formattedHtml('| 公司 | 价 |\n|---|---|\n| Acme | LED | 5 |\n后文 ![图](x.png)');
  const box = document.createElement('div');
  box.innerHTML = html;
  expect([...box.querySelectorAll('td')].map((cell) => cell.textContent)).toEqual(['Acme', 'LED', '5']);
  expect(box.querySelector('p')?.innerHTML).toBe('后文 图');
});

test('copied cells are not converted by spreadsheets, and task lists keep their state', () => {
  const html = formattedHtml(
    '| HS | 件数 | 说明 |\n|---|---|---|\n| **070310** | 3-5 | 一<br>二 |\n| 940511 | 1200 | 2026/12/24 |\n| &equals;1+1 | &#61;A1 | <b>&#x3d;2</b> |\n| &Tab;=3 | <b title=">">=4</b> | |\n\n又 <table><tr><td>=5</td></tr></table>\n\n- [x] 目录\n- [ ] 样品',
  );
  const box = document.createElement('div');
  box.innerHTML = html;
  const textCells = [...box.querySelectorAll('[style*="mso-number-format:\'\\\\@\'"]')];
  const texts = textCells.map((cell) => cell.textContent.trim());
  expect(texts).toEqual(['070310', '3-5', '=1+1', '=A1', '=2', '=3', '=4', '=5']);
  expect(html).toContain('一<br style="mso-data-placement:same-cell">二');
  expect([...box.querySelectorAll('li')].map((item) => item.textContent)).toEqual(['☑ 目录', '☐ 样品']);
});

test('cells of a table written as HTML stay whole in a spreadsheet, too', () => {
  const box = document.createElement('div');
  box.innerHTML = formattedHtml(
    '<table><caption>单位：件</caption><tr><td rowspan="2">**070310**</td><td>3-5</td></tr><tr><td>6</td></tr></table>',
  );
  expect(box.querySelector('p')?.textContent).toBe('单位：件');
  const cells = [...box.querySelectorAll('td')];
  expect(cells.map(({ textContent, rowSpan }) => [textContent.trim(), rowSpan])).toEqual([
    ['070310', 2],
    ['3-5', 1],
    ['6', 1],
  ]);
  expect(cells.map((cell) => cell.outerHTML.includes('mso-number-format'))).toEqual([true, true, false]);
});
