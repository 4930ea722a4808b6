import { expect, test } from 'vitest';
import { captureSelection } from './anchor';
import { createPageHighlights } from './page-highlights';
import type { EditAnchor, EditQuote } from './quote';

const CAPACITY = '<h2 id="a" data-kb-heading="2">产能</h2>';
const DELIVERY = '<h3 id="b" data-kb-heading="3">交期</h3>';
const TEXT = `<p>年产能 <strong>20 万件</strong>。</p>${CAPACITY}<p>每月出货。</p>${DELIVERY}<p>每月出货。</p><p>交期 30 天。</p>`;

function renderArticle(html: string): HTMLElement {
  document.body.innerHTML = `<h1>标题</h1><div id="article-body">${html}</div><p>下一篇</p>`;
  return document.querySelector<HTMLElement>('#article-body')!;
}
const paragraphs = (article: HTMLElement) => [...article.querySelectorAll('p')];
function select(from: [Node, number], to: [Node, number]): Selection {
  const selection = getSelection()!;
  selection.setBaseAndExtent(...from, ...to);
  return selection;
}
const whole = (element: Element) => select([element, 0], [element, element.childNodes.length]);
const marked = (): string[] => [...document.querySelectorAll('mark')].map((mark) => mark.textContent);
const quoteOf = (anchor: EditAnchor | null, pagePath = '/wiki/a.md'): EditQuote => ({
  ...anchor!,
  role: 'wiki',
  pagePath,
});

test('captures the selection with its section, also after a triple click, but nothing outside the article', () => {
  const article = renderArticle(TEXT);
  const [first, , second, last] = paragraphs(article);
  const next = document.body.lastElementChild!;
  const capture = (...ends: Parameters<typeof select>) => captureSelection(article, select(...ends));
  expect(capture([first!, 0], [article.querySelector('h2')!, 0])).toMatchObject({
    exact: '年产能 20 万件。',
    headingText: null,
    sectionOrder: 0,
    suffix: expect.stringMatching(/^产能每月出货/),
  });
  // The next paragraph is outside the article.
  expect(capture([last!.firstChild!, 0], [next, 0])).toMatchObject({
    exact: '交期 30 天。',
    sectionOrder: 2,
  });
  expect(capture([second!, 0], [last!.firstChild!, 2])).toMatchObject({
    exact: '每月出货。交期',
    headingText: '交期',
  });
  expect(capture([last!, 0], [next, 1])).toBeNull();
  expect(capture([document.querySelector('h1')!, 0], [first!, 1])).toBeNull();
  const ofLength = (length: number) => {
    const long = renderArticle(`<p>${'长'.repeat(length)} </p>`);
    return captureSelection(long, whole(paragraphs(long)[0]!))?.exact.length;
  };
  expect([ofLength(2000), ofLength(2001)]).toEqual([2000, undefined]);
});

test('finds a highlight after the text before it has changed, and removes it with its passage', () => {
  const highlights = createPageHighlights('u1');
  let article = renderArticle(TEXT);
  const show = (html: string, path = '/wiki/a.md') =>
    highlights.show((article = renderArticle(html)), 'wiki', path);
  show(TEXT);
  const second = captureSelection(article, whole(paragraphs(article)[2]!));
  highlights.addHighlight(quoteOf(second));
  highlights.addHighlight(quoteOf(captureSelection(article, whole(paragraphs(article)[0]!))));
  expect(marked()).toEqual(['年产能 ', '20 万件', '。', '每月出货。']);

  const longer = `<p>${'新的一段。'.repeat(60)}</p>${TEXT.replace('20 万件', '30 万件')}`;
  show(longer);
  expect(marked()).toEqual(['每月出货。']);
  const place = captureSelection(article, whole(paragraphs(article)[3]!))!;
  expect(article.querySelector('mark')?.closest('p')).toBe(paragraphs(article)[3]);
  expect([highlights.isHighlighted(second!), highlights.isHighlighted(place)]).toEqual([false, true]);

  // Other pages and accounts neither see nor remove it.
  show('<p>别的内容</p>', '/wiki/b.md');
  const others = createPageHighlights('u2');
  others.show(renderArticle(longer), 'wiki', '/wiki/a.md');
  expect(marked()).toEqual([]);
  show(longer);
  expect(marked()).toEqual(['每月出货。']);
  highlights.removeHighlight(place);
  show(longer);
  expect(marked()).toEqual([]);
});

test('highlights none of several equal passages without distinguishing context', () => {
  const highlights = createPageHighlights('u1');
  const article = renderArticle('<p>同一句。</p>');
  highlights.show(article, 'wiki', '/wiki/a.md');
  highlights.addHighlight(quoteOf(captureSelection(article, whole(article))));
  highlights.show(
    renderArticle(`<p>${'前'.repeat(300)}</p><p>同一句。</p><p>中</p><p>同一句。</p>`),
    'wiki',
    '/wiki/a.md',
  );
  expect(marked()).toEqual([]);
});

test('keeps highlights made in two windows', () => {
  const article = renderArticle(TEXT);
  const [one, other] = [createPageHighlights('u3'), createPageHighlights('u3')];
  for (const highlights of [one, other]) highlights.show(article, 'wiki', '/wiki/a.md');
  const [first, last] = [0, 2].map((at) =>
    quoteOf(captureSelection(article, whole(paragraphs(article)[at]!))),
  );
  one.addHighlight(first!);
  other.addHighlight(last!);
  one.removeQuote(first!);
  one.show(article, 'wiki', '/wiki/a.md');
  expect(marked()).toEqual(['每月出货。']);
});
