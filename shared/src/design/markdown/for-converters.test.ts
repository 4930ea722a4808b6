import { marked } from 'marked';
import { expect, test } from 'vitest';
import { forConverters } from './for-converters';

test.each([
  ['60*40*30 cm，**重点** 和 *斜体*', '60*40*30 cm，<strong>重点</strong> 和 <em>斜体</em>'],
  ['交期3~5天，起订5~8箱，~~作废~~', '交期3~5天，起订5~8箱，<del>作废</del>'],
  ['`6*4*3` https://a.example/2*3*4', null],
  ['```\n6*4*3 5$\n```\n\n5*6*7', '```\n6*4*3 5$\n```\n\n5\\*6\\*7'],
  ['Dear <Name> <a@b.example>,<br>`<T>`', 'Dear \\<Name> <a@b.example>,<br>`<T>`'],
  ['电话：1\n邮箱：2\n- a\n  b\n- c\n## d', '电话：1  \n邮箱：2\n\n- a  \n  b\n- c\n\n## d'],
  ['价格：\n| a | b |\n| - | - |\n| 1 | 2 |', '价格：\n\n| a | b |\n| - | - |\n| 1 | 2 |'],
  ['---\na: b\n---\n# 标题\n正文\n\n1. 甲\n   - 乙\n2. 丙\n\n标题\n---\n```\na\nb\n```', null],
  ['单价 10$-20$ 起，\\$5，$a*b$', '单价 10\\$-20\\$ 起，\\$5，$a*b$'],
])('%j reads the same in a document', (markdown, expected) => {
  const text = forConverters(markdown);
  const isHtml = expected?.includes('</');
  expect(isHtml ? marked.parseInline(text) : text).toBe(expected ?? markdown);
});
