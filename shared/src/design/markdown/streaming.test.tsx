import { render } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { loadKatex } from './Formula';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const DIFFICULT_TEXTS = [
  '# 标题\n紧跟的段落\n第二行\n| 公司 | 国家 |\n|---|:-:|\n| A\\|B | **越南** |\n| `x` |\n后面的文字\n',
  '- 一\n  - 二\n\n    段落\n- 三\n\n1. a\n2. b\n   ```js\n   let x;\n\n   y\n   ```\n3. c\n* 另一种\n',
  '```js\n未闭合 ``\n\n# 不是标题\n~~~\n```\n~~~\n```\n~~~\n````md\n```\n````\n',
  '见[手册][a]和[a]，[b]未定义。\n\n> 引用\n继续\n\n[a]: https://x.example/1 "题"\n[A]: https://y.example\n',
  '共 12[1][2]，见[年报](https://x.example/Annual Report.pdf)\n\n<table><tr><td>1</td>\n<td>2</td></tr></table>\n\n[1]: https://x.example\n[2]: 海关\n| A | B |\n|--|--|\n| x | y | z |\n',
  '标题\n===\n\n副标题\n---\n文字\n***\n    缩进代码\n\n    还是\n回到正文\r\n换行\r\n\r\n新段\n',
  '$$\nx^2\n$$\n价格 $100 到 $200，$a*b*c$ 与 \\(t\\)。\n$$ 未闭合\n\n**没闭合 `半个\n\n~~删~~ 5~10 天\n',
  '<!-- 注释\n\n还在 --> 后\n\n<div>块\n内</div>\n\n<T> a<br>b <sup>2</sup>\n\n<script>\n\nx\n</script>\n尾\n',
  '| 只有表头 |\n\n|\n\n| a | b |\n|--|--|\n' + '| 行 | **值** |\n'.repeat(150) + '\n',
  '1. 项目\n'.repeat(160) + '\n\n- **“重点”**客户\n-\n--\n---\n+ [半个](http://a',
];

/** A seeded random number generator. */
function createRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
}

const markdown = (content: string, streamed = false) => (
  <StreamMarkdownWrapper content={content} isVerySmallScreen={false} deferMermaidRender={streamed} />
);

beforeAll(loadKatex);

test.each([1, 2, 3, 4, 5, 6])('streamed text renders the same as the complete text (%i)', (seed) => {
  const random = createRandom(seed);
  const text = DIFFICULT_TEXTS.toSorted(() => random() - 0.5).join(random() < 0.5 ? '' : '\n');
  const streamed = render(markdown('', true));
  for (let end = 0; end < text.length; end += 1 + Math.floor(random() ** 4 * 160))
    streamed.rerender(markdown(text.slice(0, end), true));
  streamed.rerender(markdown(text));
  const whole = render(markdown(text));
  expect(whole.container.querySelectorAll('strong').length).toBeGreaterThan(100);
  // `isEqualNode` ignores the order of attributes; comparing the HTML shows the difference.
  if (!streamed.container.isEqualNode(whole.container))
    expect(streamed.container.innerHTML).toBe(whole.container.innerHTML);
});

function select(text: Node | null | undefined, start: number, end: number): void {
  if (text) getSelection()?.setBaseAndExtent(text, start, text, end);
  document.dispatchEvent(new Event('selectionchange'));
}

test('keeps the selection in streaming text', () => {
  const { container, rerender } = render(markdown('请在周五前回复采购', true));
  const [text] = container.querySelector('p')?.childNodes ?? [];
  select(text, 2, 6);
  for (const more of ['经理', '经理 **Katrin', '经理 **Katrin**。\n谢谢']) {
    rerender(markdown(`请在周五前回复采购${more}`, true));
    expect(String(getSelection())).toBe('周五前回');
  }
  // The selection starts in the cell itself, not at the end of the previous one.
  rerender(markdown('| 国家 |\n|---|\n| 德国 |\n| 越', true));
  const cell = container.querySelector('tr:last-child td')?.firstChild;
  select(cell, 0, 1);
  rerender(markdown('| 国家 |\n|---|\n| 德国 |\n| 越南', true));
  expect(getSelection()?.anchorNode).toBe(cell);
  expect(String(getSelection())).toBe('越');
});
