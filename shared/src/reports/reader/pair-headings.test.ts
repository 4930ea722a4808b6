import { expect, test } from 'vitest';
import { parseFileReportHeadings } from './headings';
import { pairHeadings } from './pair-headings';

const drawn = (...headings: string[]) =>
  headings.map((heading) => {
    const [marks = '', text = ''] = heading.split(/ (.*)/);
    return { level: marks.length, text };
  });

test.each([
  ['when other headings are rendered between them', '市场\n---\n> ## 提示\n\n## 渠道\n## 价格', ['## 市场', '## 提示', '## 渠道', '## 价格'], [2, 3]], // prettier-ignore
  ['with the same text, in order', '# 小结\n# 甲\n# 小结', ['# 小结', '# 甲', '# 小结'], [0, 1, 2]],
  ['that render with other characters', '# snake_case \\*\n# A &amp; B\n## 乙', ['# snake_case *', '# A & B', '## 乙'], [0, 1, 2]], // prettier-ignore
  ['that are not rendered yet', '# 甲\n# 乙', ['# 甲'], [0, -1]],
])('pairs headings %s', (_, markdown, page, places) =>
  expect(pairHeadings(parseFileReportHeadings(markdown), drawn(...page))).toEqual(places),
);
