import { expect, test } from 'vitest';
import { blocksOf } from './document-blocks';
import { columnWidths, wrapText } from './line-layout';

const written = (markdown: string) =>
  blocksOf(markdown).map(({ mark, text }) => mark + text.map((run) => run.text).join(''));
const lines = (text: string, room: number) =>
  wrapText([{ text }], 10, room).map((line) => line.map((run) => run.text.trim()).join(''));
const row = (...cells: string[]) => cells.map((text) => ({ text: [{ text }] }));

test('keeps the first chapter, link addresses and line breaks', () => {
  const report =
    '---\n\n# 结论\n\n[官网](https://a.example/1)\\\n第二行\n\n---\n\n- [x] 已核实\n\n```\nx = 1\n```';
  expect(written(report)).toEqual(['结论', '官网 (https://a.example/1)\n第二行', '• [x] 已核实', 'x = 1']);
  expect(written('---\nmainfont: Noto\n---\n# 结论')).toEqual(['结论']);
});

test.each([
  ['共 12[1] 票\n\n[1]: https://a.example', ['共 121 票']],
  ['100<br>200 <Name>', ['100200 ']],
  ['**“重点”**客户，10$-20$', ['“重点”客户，10-20']],
  ['电话：1\n- 邮箱：2\n# 三', ['电话：1 - 邮箱：2 # 三']],
])('omits from %j what the converters of the real service omit', (markdown, expected) =>
  expect(written(markdown)).toEqual(expected),
);

test('treats text directly below a horizontal rule as settings', () =>
  expect(() => written('一\n\n---\n结论：好\n\n---\n\n二')).toThrow('文档转换失败'));

test('reads the size of a picture from its file', () => {
  const head = 'ffd8ffe000104a46494600010101009000900000ffc0001108003200640301';
  const address = `data:image/jpeg;base64,${Buffer.from(`${head}ffd9`, 'hex').toString('base64')}`;
  const [{ picture } = {}] = blocksOf(`![](${address})`);
  expect(picture).toMatchObject({ columns: 100, rows: 50, width: 50, height: 25 });
  expect(written('![图](https://a.example/x.png)')).toEqual(['图']);
});

test('wraps lines between words and gives table columns room for their longest word', () => {
  expect(lines('LED luminaires, wholesale', 70)).toEqual(['LED', 'luminaires,', 'wholesale']);
  expect(lines('中国进口，三十票', 40)).toEqual(['中国进', '口，三十', '票']);
  expect(lines('MAEU123456789', 40).join('')).toBe('MAEU123456789');

  const [day = 0, goods = 0] = columnWidths(
    [row('2026-03-01', 'LED luminaires, wholesale, private label, '.repeat(5))],
    10,
    300,
  );
  expect(wrapText([{ text: '2026-03-01' }], 10, day - 10)).toHaveLength(1);
  expect(day + goods).toBeCloseTo(300);
});
