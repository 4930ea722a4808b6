import { expect, test } from 'vitest';
import { captureSelection } from './anchor';
import { createPageHighlights, type PageHighlights } from './page-highlights';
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

/** Renders a page and shows its highlights. */
function showPage(highlights: PageHighlights, html: string, path = '/wiki/a.md'): HTMLElement {
  const article = renderArticle(html);
  highlights.show(article, 'wiki', path);
  return article;
}
const captureParagraph = (article: HTMLElement, index: number) =>
  captureSelection(article, whole(paragraphs(article)[index]!))!;

test('after the page has changed, finds a moved passage and drops the highlight of a changed one', () => {
  const highlights = createPageHighlights('u1');
  const before = showPage(highlights, TEXT);
  const oldPlace = captureParagraph(before, 2);
  highlights.addHighlight(quoteOf(oldPlace));
  highlights.addHighlight(quoteOf(captureParagraph(before, 0)));
  expect(marked()).toEqual(['年产能 ', '20 万件', '。', '每月出货。']);

  const newParagraph = `<p>${'新的一段。'.repeat(60)}</p>`;
  const after = showPage(highlights, newParagraph + TEXT.replace('20 万件', '30 万件'));
  expect(marked()).toEqual(['每月出货。']);
  expect(after.querySelector('mark')?.closest('p')).toBe(paragraphs(after)[3]);
  const newPlace = captureParagraph(after, 3);
  expect([oldPlace, newPlace].map(highlights.isHighlighted)).toEqual([false, true]);
});

test('other pages and accounts neither show nor remove a highlight; the user can', () => {
  const highlights = createPageHighlights('u1');
  const passage = captureParagraph(showPage(highlights, TEXT), 2);
  highlights.addHighlight(quoteOf(passage));
  showPage(highlights, TEXT, '/wiki/b.md');
  expect(marked()).toEqual([]);
  showPage(createPageHighlights('u2'), TEXT);
  expect(marked()).toEqual([]);
  showPage(highlights, TEXT);
  expect(marked()).toEqual(['每月出货。']);
  highlights.removeHighlight(passage);
  showPage(highlights, TEXT);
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
