import { withoutHidden } from './without-hidden';

const styleOf = (element: Element): string => element.getAttribute('style') ?? '';
const isSign = (element: Element): boolean => /mso-list:\s*ignore/i.test(styleOf(element));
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
const signsOfWingdings = (html: string): string =>
  html.replace(
    /(<span\b[^>]*font-family:\s*(?:["']|&quot;)?Wingdings\b[^>]*>)\s*([JKLàßèóüû])\s*(?=<\/span>)/gi,
    (whole, opening: string, letter: string) => (WINGDINGS[letter] ? opening + WINGDINGS[letter] : whole),
  );

/** Whether their paragraphs stand apart is told by a style sheet that does not come into the text; the class then means lines. */
function spacedParagraphs(html: string): string {
  const [, normal = ''] = /\bp\.MsoNormal\b[^{]*\{([^}]*)\}/i.exec(html) ?? [];
  return /margin-bottom:\s*[1-9]/i.test(normal)
    ? html.replace(/(<p\b[^>]*?)\sclass=["']?MsoNormal\b["']?/gi, '$1')
    : html;
}

/** What Word, Outlook and WPS put on the clipboard, as any program reads it. */
export const fromWord = (html: string): string =>
  withoutHidden(wordLists(spacedParagraphs(signsOfWingdings(html))));

/**
 * They write a list as paragraphs that begin with their sign: with an "l", which only that font draws as a dot. They become
 * the items of a list.
 */
function wordLists(html: string): string {
  if (!/mso-list:/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  /** The list that is being filled, after those that it stands in. */
  let open: HTMLElement[] = [];
  for (const paragraph of body.querySelectorAll('p, h1, h2, h3, h4, h5, h6')) {
    const level = Number(/mso-list:[^;]*\blevel(\d)/i.exec(styleOf(paragraph))?.[1] ?? 0);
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
  return body.innerHTML;
}
