import { expect, test } from 'vitest';
import { appendQuote } from './draft';
import { buildPrompt, MAX_INPUT_BYTES, parseEditUserMessage, utf8Bytes } from './prompt';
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
    text: '把这段改短',
    quotes: [
      quote('年产能\n\n> 20 万件', '产品与产能'),
      { ...quote('单价$4.80300'), lines: '单价\t$4.80\n300' },
    ],
  });
  expect(truncated).toBe(false);
  expect(text).toMatch(
    /^【引用 1\/2 · 第 2 节「产品与产能」】\n页面：\/wiki\/公司\/产品\.md\n> 年产能\n> \n> > 20 万件\n\n【引用 2/,
  );
  const withWindowsLineEnds = text.replaceAll('\n', '\r\n');
  expect(parseEditUserMessage(withWindowsLineEnds)).toEqual({
    quotes: [
      { section: '第 2 节「产品与产能」', text: '年产能\n\n> 20 万件' },
      { section: '页面开头', text: '单价\t$4.80\n300' },
    ],
    text: '把这段改短',
  });
});

test('removes quote marks from typed lines, but keeps ">" before an amount', () => {
  const { text } = buildPrompt({ text: ' 改短\n\n> 两句话\n>100 件\n> >= 5*3\n> $100 ', quotes: [] });
  expect(text).toBe('改短\n\n两句话\n＞100 件\n＞= 5*3\n＞ $100');
});

test('a request without quotes names the open page, which is not parsed as its text', () => {
  const { text } = buildPrompt({ text: '把这一页改短', quotes: [] }, '/wiki/公司/产品.md');
  expect(text).toBe('页面：/wiki/公司/产品.md\n\n把这一页改短');
  expect(parseEditUserMessage(text)).toEqual({ quotes: [], text: '把这一页改短' });
});

test('text that only looks like a quote stays text', () =>
  expect(parseEditUserMessage('【引用】不是引用')).toEqual({ quotes: [], text: '【引用】不是引用' }));

const quotesIn = (text: string) => parseEditUserMessage(text).quotes;
/** A typed text of the maximum length: each character has 3 bytes. */
const LONGEST_TEXT = '字'.repeat(Math.floor(MAX_INPUT_BYTES / 3));
test('truncates long texts between characters', () =>
  expect(buildPrompt({ text: `${LONGEST_TEXT}字`, quotes: [] })).toEqual({
    text: LONGEST_TEXT,
    truncated: true,
  }));

test('truncates long quotes, and drops the last one if the request is still too long', () => {
  const long = [1, 2, 3].map(() => quote('字'.repeat(2000)));
  expect(quotesIn(buildPrompt({ text: '改短', quotes: long }).text)).toHaveLength(3);
  const cut = buildPrompt({ text: LONGEST_TEXT, quotes: long });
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
