import type { Style } from '../style';
import { styleOf } from '../style';
import { combineSteps } from '../dom';
import { removeHiddenContent } from './hidden-content';

const NUMBERED = /^[(（]?(\d+|[a-z]{1,4}|[一二三四五六七八九十]+)[.)）、]/i;

const WINGDINGS: Record<string, string> = {
  J: '🙂',
  K: '😐',
  L: '🙁',
  à: '→',
  ß: '←',
  è: '➔',
  ó: '↔',
  ü: '✓',
  û: '✗',
};

/** Replaces Wingdings letters by Unicode symbols: Word converts ":)" to a "J" in Wingdings. */
function replaceWingdings(body: HTMLElement): void {
  for (const span of body.querySelectorAll('span[style*="Wingdings" i]')) {
    const symbol = span.childElementCount ? undefined : WINGDINGS[span.textContent.trim()];
    if (symbol) span.textContent = symbol;
  }
}

/**
 * Removes the class `MsoNormal` if the style sheet gives these paragraphs a margin. Later steps treat paragraphs with
 * this class as lines without a margin.
 */
function markSpacedParagraphs(body: HTMLElement): void {
  const rules = Array.from(body.querySelectorAll('style'), (sheet) => sheet.textContent).join('\n');
  const [, normal = ''] = /\bp\.MsoNormal\b[^{]*\{([^}]*)\}/i.exec(rules) ?? [];
  if (!/margin-bottom:\s*[1-9]/i.test(normal)) return;
  for (const paragraph of body.querySelectorAll('p.MsoNormal')) paragraph.removeAttribute('class');
}

const listOf = (style: Style): string => style.get('mso-list') ?? '';
const isListMarker = (element: Element): boolean => /^ignore/i.test(listOf(styleOf(element)));

/**
 * Converts lists of Word, which are paragraphs that start with a marker. The bullet is an "l" in Wingdings.
 */
function convertLists(body: HTMLElement): void {
  /** The open lists, outermost first. */
  let open: HTMLElement[] = [];
  for (const paragraph of body.querySelectorAll('p, h1, h2, h3, h4, h5, h6')) {
    const level = Number(/\blevel(\d)/i.exec(listOf(styleOf(paragraph)))?.[1] ?? 0);
    if (!level) continue;
    const marker = [...paragraph.querySelectorAll('*')].find(isListMarker);
    const [, number] = NUMBERED.exec(marker?.textContent.trim() ?? '') ?? [];
    marker?.remove();
    const kind = number ? 'ol' : 'ul';
    if (open[0] && paragraph.previousElementSibling !== open[0]) open = [];
    open = open.slice(0, level);
    if (open.length === level && open.at(-1)?.localName !== kind) open.pop();
    if (open.length < level) {
      const list = body.ownerDocument.createElement(kind);
      if (Number(number) > 1) list.setAttribute('start', String(number));
      const parentItem = open.at(-1)?.lastElementChild;
      if (parentItem) parentItem.append(list);
      else paragraph.before(list);
      open.push(list);
    }
    const item = body.ownerDocument.createElement('li');
    item.append(...paragraph.childNodes);
    open.at(-1)?.append(item);
    paragraph.remove();
  }
}

/** Converts clipboard HTML of Word, Outlook and WPS to standard HTML. */
export const convertWordHtml = combineSteps(
  replaceWingdings,
  markSpacedParagraphs,
  convertLists,
  removeHiddenContent,
);
