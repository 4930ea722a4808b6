import { expect, test } from 'vitest';
import { slugifyHeading } from '@/design/values/heading-id';
import { parseFileReportHeadings } from './headings';

const read = (markdown: string) => parseFileReportHeadings(markdown).map(({ level, text }) => [level, text]);

test.each([
  ['## **市场** 与 [渠道](https://a.de) ##', [[2, '市场 与 渠道']]],
  ['# C# 开发\r\n# C#\r### `x_y`', [[1, 'C# 开发'], [1, 'C#'], [3, 'xy']]], // prettier-ignore
  ['   # 三格\n    # 四格\n#粘连\n####### 七个\n#\n## ##\n## **', [[1, '三格']]],
  ['> # 引用\n- # 列表\n标题\n---\n# ![图](a.png)', [[1, '图']]],
  ['```\n# 代码\n~~~\n# 仍是代码\n```\n# 正文\n~~~\n# 没有结束', [[1, '正文']]],
  ['', []],
])('finds the headings of %j', (markdown, headings) => expect(read(markdown)).toEqual(headings));

test('makes short, readable ids and numbers duplicates', () => {
  const ids = parseFileReportHeadings('# 小结\n# 小结\n# 小结').map(({ id }) => id);
  expect(ids).toEqual(['h-小结', 'h-小结-2', 'h-小结-3']);
  const texts = ['Hello, World!', '2024 年报', '!!!', 'a'.repeat(61), `${'a'.repeat(59)} b`, 'Größe か'];
  expect(texts.map(slugifyHeading)).toEqual([
    'h-hello-world',
    'h-2024-年报',
    'h-section',
    `h-${'a'.repeat(60)}`,
    `h-${'a'.repeat(59)}-`,
    'h-gr-e',
  ]);
});
