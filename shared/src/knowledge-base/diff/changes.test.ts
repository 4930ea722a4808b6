/*
 * Tests the comparison from whole texts down to its parts: which changes are reported, where long
 * results are cut, when the table is given up for size, and what counts as a heading. The limits
 * are tested on both sides of their edge, with inputs generated to the exact size.
 */
import { expect, test } from 'vitest';
import { headingText } from './blocks';
import { lcsDiff, MAX_DIFF_CELLS } from './compare';
import { buildFileVersionDiff } from './changes';

/**
 * Single line breaks keep all the lines in one block, as the test of the line limit requires.
 */
const lines = (count: number, word = '行') =>
  Array.from({ length: count }, (_, index) => `${word}${index}`).join('\n');
/**
 * An equal paragraph before each differing one keeps the changes apart; without it they would
 * merge into a single replacement.
 */
const paragraphs = (count: number, word: string) =>
  Array.from({ length: count }, (_, index) => `同${index}\n\n${word}${index}`).join('\n\n');

// In the swapped pair both choices keep one common block. The tie removes A first, B then matches,
// and A is added at the end.
test.each([
  ['line ends and empty lines', '\n\nA\r\n\r\n\r\nB\r\n', 'A\n\nB', []],
  ['a changed heading', '# A\n\nP', '# B\n\nP', [{ kind: 'replace', section: 'A', afterMarkdown: '# B' }]],
  ['a replaced paragraph', 'P', 'Q', [{ kind: 'replace', beforeMarkdown: 'P', afterMarkdown: 'Q' }]],
  [
    'two swapped paragraphs',
    'A\n\nB',
    'B\n\nA',
    [
      { kind: 'remove', markdown: 'A' },
      { kind: 'add', markdown: 'A' },
    ],
  ],
  [
    'a removed paragraph',
    '## 介绍\n\nX\n\nY',
    '## 介绍\n\nY',
    [{ kind: 'remove', section: '介绍', markdown: 'X' }],
  ],
  ['a fenced code block', '```\na\n\nb\n```', '```\na\n\nc\n```', [{ beforeMarkdown: '```\na\n\nb\n```' }]],
  ['text added to an empty page', '', 'A\n\nB', [{ kind: 'add', markdown: 'A\n\nB' }]],
])('diff of %s', (_, before, after, blocks) => {
  // A row names just the fields it cares about; toMatchObject ignores the others, such as section
  // or the new text of the code block.
  const diff = buildFileVersionDiff(before, after);
  expect(diff).toMatchObject({ blocks, truncated: false });
  expect(diff.blocks).toHaveLength(blocks.length);
});

const cut = (before: string, after: string) => {
  const { blocks, truncated } = buildFileVersionDiff(before, after);
  return [blocks.length, truncated];
};
test('truncates long diffs and reports it', () => {
  expect(cut(paragraphs(20, '旧'), paragraphs(20, '新'))).toEqual([20, false]);
  // 21 pairs make 21 changes, of which 20 are kept and the cut is reported.
  expect(cut(paragraphs(21, '旧'), paragraphs(21, '新'))).toEqual([20, true]);
  expect(cut('', lines(120))).toEqual([1, false]);
  // A single added block with one line too many: the number of blocks stays 1, but the flag is
  // set.
  expect(cut('', lines(121))).toEqual([1, true]);
  const [shown] = buildFileVersionDiff('', lines(121)).blocks;
  expect(shown).toMatchObject({ markdown: lines(120) });
});

const numbered = (count: number, first = 0) =>
  Array.from({ length: count }, (_, index) => ({ markdown: `${first + index}`, section: null }));
/**
 * The second list starts at 1, so two lists of length n share the n - 1 blocks from 1 to n - 1.
 */
const countCommon = (before: number, after: number) =>
  lcsDiff(numbered(before), numbered(after, 1)).filter(({ type }) => type === 'context').length;
test('lists too long to compare are reported as removed and added', () => {
  // The root of 4,000,000 is 2000, so side is 1999 and the table has 2000 × 2000 cells, exactly
  // the limit. One more block makes 2000 × 2001 = 4,002,000 cells, and no common block is found
  // any more.
  const side = Math.sqrt(MAX_DIFF_CELLS) - 1;
  expect([countCommon(side, side), countCommon(side, side + 1)]).toEqual([side - 1, 0]);
});

// Closing "#" signs are dropped only after a blank, which keeps "C#" whole. Seven signs, four
// leading blanks or a heading on the second line do not count.
test.each([
  ['## 价格 ##', '价格'],
  ['## C#', 'C#'],
  ['   ###### 六', '六'],
  ['####### 七', null],
  ['    # 缩进', null],
  ['#没有空格', null],
  ['# ', null],
  ['正文\n# 标题', null],
])('%j has the heading %j', (block, heading) => expect(headingText(block)).toBe(heading));
