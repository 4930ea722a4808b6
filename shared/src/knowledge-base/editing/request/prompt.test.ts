import { expect, test } from 'vitest';
import { appendQuote } from './draft';
import { buildPrompt, parseEditUserMessage, utf8Bytes } from './prompt';
import type { EditQuote } from '../quotes/quote';

const quote = (exact: string, headingText: string | null = null): EditQuote => ({
  exact,
  prefix: '',
  suffix: '',
  headingText,
  sectionOrder: headingText ? 2 : 0,
  startOffset: 0,
  endOffset: exact.length,
  role: 'wiki',
  pagePath: '/wiki/公司/产品.md',
});

test('parses a request back into its quotes and text', () => {
  const { text, truncated } = buildPrompt({
    text: ' 把这段改短\n\n> 两句话\n>100 件\n> >= 5*3\n> $100 ',
    quotes: [
      quote('年产能\n\n> 20 万件', '产品与产能'),
      { ...quote('单价$4.80300'), lines: '单价\t$4.80\n300' },
    ],
  });
  expect(truncated).toBe(false);
  expect(text).toMatch(
    /^【引用 1\/2 · 第 2 节「产品与产能」】\n页面：\/wiki\/公司\/产品\.md\n> 年产能\n> \n> > 20 万件\n\n【引用 2/,
  );
  expect(parseEditUserMessage(text.replaceAll('\n', '\r\n'))).toEqual({
    quotes: [
      { section: '第 2 节「产品与产能」', text: '年产能\n\n> 20 万件' },
      { section: '页面开头', text: '单价\t$4.80\n300' },
    ],
    text: '把这段改短\n\n两句话\n＞100 件\n＞= 5*3\n＞ $100',
  });
  const unquoted = buildPrompt({ text: '把这一页改短', quotes: [] }, '/wiki/公司/产品.md');
  expect(parseEditUserMessage(unquoted.text)).toEqual({ quotes: [], text: '把这一页改短' });
  expect(parseEditUserMessage('【引用】不是引用')).toEqual({ quotes: [], text: '【引用】不是引用' });
});

const quotesIn = (text: string) => parseEditUserMessage(text).quotes;
test('truncates long requests between characters, and drops the last quotes first', () => {
  expect(buildPrompt({ text: '字'.repeat(1400), quotes: [] })).toEqual({
    text: '字'.repeat(1365),
    truncated: true,
  });
  const long = [1, 2, 3].map(() => quote('字'.repeat(2000)));
  expect(quotesIn(buildPrompt({ text: '改短', quotes: long }).text)).toHaveLength(3);
  const cut = buildPrompt({ text: '字'.repeat(1365), quotes: long });
  expect(cut.truncated).toBe(true);
  expect(quotesIn(cut.text)).toMatchObject(
    [1, 2].map(() => ({ text: expect.stringMatching(/（引用已截断）$/) })),
  );
  expect(utf8Bytes(cut.text)).toBeLessThanOrEqual(16384);
});

test.each([[{ pagePath: '/wiki/公司/认证.md' }], [{ startOffset: 40, endOffset: 42 }], [{ exact: '新价' }]])(
  'adds an equal quote only once, but a different one: %o',
  (other) => {
    const first = quote('旧价');
    const draft = { text: '', quotes: [first] };
    expect(appendQuote(draft, { ...first })?.quotes).toEqual([first]);
    expect(appendQuote(draft, { ...first, ...other })?.quotes).toEqual([first, { ...first, ...other }]);
  },
);
