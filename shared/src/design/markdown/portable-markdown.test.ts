/*
 * Runs markdown samples through toPortableMarkdown and has blocksOf read the result back as
 * document blocks, so most cases compare what a reader of the converted document sees, not the
 * markdown in between. Each block is flattened to one string, which keeps the expected values
 * short. The front matter test compares the markdown itself.
 */
import { expect, test } from 'vitest';
import { blocksOf, type TextRun } from '../../../../service/files/document-blocks';
import { toPortableMarkdown } from './portable-markdown';

/**
 * Only bold leaves a trace in the result, so a case with italics proves that the text survives but
 * not its style.
 */
const textOf = (runs: TextRun[]) => runs.map(({ text, bold }) => (bold ? `<b>${text}</b>` : text)).join('');
/** Converts the portable markdown with a strict converter; one string for each paragraph. */
const document = async (markdown: string) =>
  blocksOf(await toPortableMarkdown(markdown)).map(({ level, mark, text, rows }) =>
    rows
      ? rows.map((cells) => cells.map((cell) => textOf(cell.text)).join(' | ')).join('\n')
      : '#'.repeat(level) + mark + textOf(text),
  );

// Each case pairs the input with one string per block. Cells are joined by " | " and rows by a
// line break, so a row padded with an empty cell ends in " | ": a two-cell header above a
// three-cell row becomes "a | b | ".
test.each([
  ['60*40*30 cm，**重点** 和 *斜体*', ['60*40*30 cm，<b>重点</b> 和 斜体']],
  ['**“重点”**客户，`6*4` https://a.example/2*3*4', ['<b>“重点”</b>客户，6*4 https://a.example/2*3*4']],
  ['交期3~5天，起订5~8箱，单价 10$-20$，$a*b$', ['交期3~5天，起订5~8箱，单价 10$-20$，a*b']],
  ['138****5678，139****1234', ['138****5678，139****1234']],
  ['Dear <Name>,<br>10<sup>-6</sup> 件', ['Dear <Name>,\n10⁻⁶ 件']],
  ['共 5<sup>[海关](https://a.example/1(2)　3)</sup>', ['共 5海关 (https://a.example/1%282%29%E3%80%803)']],
  ['```\n6*4*3 5$\n\n# a\n```', ['6*4*3 5$\n\n# a']],
  [
    '共 12[1] 票，35[2] 万\n\n[1]: https://a.example\n[2]: https://b.example "海关"',
    ['共 12[1] 票，35[2] 万', '[1] https://a.example', '[2] 海关 (https://b.example)'],
  ],
  [
    '[官网](acme.example) [目录](acme.example/a/led) [存档](report/u-1/a.pdf)',
    ['官网 (https://acme.example) 目录 (https://acme.example/a/led) 存档'],
  ],
  ['---\n结论：好\n\n---\n\n二', ['结论：好', '二']],
  ['电话：1\n邮箱：2\n- a\n  b\n  - c\n# d\n> e\n> f', ['电话：1\n邮箱：2', '• a\nb', '• c', '#d', 'e\nf']],
  ['3. c\n4. d\n\n1) e\n\n1\\. f', ['3. c', '4. d', '1. e', '1. f']],
  [
    '价：\n| a | b |\n|-|-|\n| 100<br>200 | `x` |\n| Acme | LED | 5 |\n3 | 4\n完',
    ['价：', 'a | b | \n100 200 | x | \nAcme | LED | 5\n3 | 4 | ', '完'],
  ],
  [
    '<table><tr><th colspan="2">价</th></tr><tr><td>100</td><td>5.20</td></tr></table>',
    ['价 | \n100 | 5.20'],
  ],
  [
    '<table><tr><td rowspan="2">德国</td><td>灯</td><td>100</td></tr><tr><td>灯带</td><td>20</td></tr></table>',
    ['德国 | 灯 | 100\n | 灯带 | 20'],
  ],
  [
    '|价|\n|-|\n|<ul><li>100</li><li>200</li></ul>|\n\n<p>12<sup>1,2</sup></p><p>3</p>',
    ['价\n100  200', '12¹,²  3'],
  ],
])('%j has the same content in a converted document', async (markdown, expected) =>
  expect(await document(markdown)).toEqual(expected),
);

// The "*" in the title must stay bare, while the same character after the closing "---" is
// escaped.
test('front matter stays unchanged', async () =>
  expect(await toPortableMarkdown('---\ntitle: A*B\n---\n5 * 6')).toBe('---\ntitle: A*B\n---\n5 \\* 6'));
