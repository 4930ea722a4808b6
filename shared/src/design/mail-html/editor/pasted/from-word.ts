import type { Style } from '../style';
import { styleOf } from '../style';
import { inTurn } from '../dom';
import { withoutHidden } from './without-hidden';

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

/** Word and Outlook turn ":)" and "-->" into letters of a font that draws them so; in any other one ":)" reads "J". */
function signsOfWingdings(body: HTMLElement): void {
  for (const sign of body.querySelectorAll('span[style*="Wingdings" i]')) {
    const drawn = sign.childElementCount ? undefined : WINGDINGS[sign.textContent.trim()];
    if (drawn) sign.textContent = drawn;
  }
}

/** Whether their paragraphs stand apart is told by a style sheet that does not come into the text; the class then means lines. */
function spacedParagraphs(body: HTMLElement): void {
  const rules = Array.from(body.querySelectorAll('style'), (sheet) => sheet.textContent).join('\n');
  const [, normal = ''] = /\bp\.MsoNormal\b[^{]*\{([^}]*)\}/i.exec(rules) ?? [];
  if (!/margin-bottom:\s*[1-9]/i.test(normal)) return;
  for (const paragraph of body.querySelectorAll('p.MsoNormal')) paragraph.removeAttribute('class');
}

const listOf = (style: Style): string => style.get('mso-list') ?? '';
const isSign = (element: Element): boolean => /^ignore/i.test(listOf(styleOf(element)));

/**
 * They write a list as paragraphs that begin with their sign: with an "l", which only that font draws as a dot. They become
 * the items of a list.
 */
function wordLists(body: HTMLElement): void {
  /** The list that is being filled, after those that it stands in. */
  let open: HTMLElement[] = [];
  for (const paragraph of body.querySelectorAll('p, h1, h2, h3, h4, h5, h6')) {
    const level = Number(/\blevel(\d)/i.exec(listOf(styleOf(paragraph)))?.[1] ?? 0);
    if (!level) continue;
    const sign = [...paragraph.querySelectorAll('*')].find(isSign);
    const [, number] = NUMBERED.exec(sign?.textContent.trim() ?? '') ?? [];
    sign?.remove();
    const kind = number ? 'ol' : 'ul';
    if (open[0] && paragraph.previousElementSibling !== open[0]) open = [];
    open = open.slice(0, level);
    if (open.length === level && open.at(-1)?.localName !== kind) open.pop();
    if (open.length < level) {
      const list = body.ownerDocument.createElement(kind);
      if (Number(number) > 1) list.setAttribute('start', String(number));
      const around = open.at(-1)?.lastElementChild;
      if (around) around.append(list);
      else paragraph.before(list);
      open.push(list);
    }
    const item = body.ownerDocument.createElement('li');
    item.append(...paragraph.childNodes);
    open.at(-1)?.append(item);
    paragraph.remove();
  }
}

/** What Word, Outlook and WPS put on the clipboard, as any program reads it. */
export const fromWord = inTurn(signsOfWingdings, spacedParagraphs, wordLists, withoutHidden);
