import { limitElements } from '../sanitize';
import { addStyle, readStyle, styleOf, writeStyle } from './style';

/** Properties that fill the page, and their values; they have no meaning for a box within another page. */
const PAGE_PROPERTIES = /^(?:margin|padding|(?:min-)?(?:width|height)|(?:-\w+-)?text-size-adjust)/;
const PAGE_VALUES = /^(?:(?:0\w*|100%|none)\s*)+(?:!important)?$/i;

type Declaration = readonly [name: string, value: string];

interface Rule {
  elements: HTMLElement[];
  specificity: number;
  declarations: Declaration[];
}

/** Ids count more than classes, and classes more than elements. */
function specificityOf(selector: string): number {
  const count = (pattern: RegExp) => selector.match(pattern)?.length ?? 0;
  return 10_000 * count(/#[\w-]/g) + 100 * count(/\.[\w-]|\[|:(?!:)/g) + count(/(?:^|[\s>+~])[a-z]/gi);
}

/** The rules of the page's style sheets that always apply, in contrast to those for narrow screens. */
function readRules(page: Document): Rule[] {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(Array.from(page.querySelectorAll('style'), ({ textContent }) => textContent).join('\n'));
  return [...sheet.cssRules].flatMap((rule) => {
    if (!('selectorText' in rule)) return [];
    const { selectorText, style } = rule as CSSStyleRule;
    const declarations = [...readStyle(style.cssText)];
    return selectorText.split(/,(?![^(]*\))/).map((selector) => ({
      elements: [...page.querySelectorAll<HTMLElement>(selector)],
      specificity: specificityOf(selector.trim()),
      declarations,
    }));
  });
}

const isImportant = ([, value]: Declaration): boolean => /!\s*important$/i.test(value);

function inlineStyleSheets(page: Document): void {
  const styles = new Map<HTMLElement, Declaration[]>();
  for (const { elements, declarations } of readRules(page).toSorted(
    (one, other) => one.specificity - other.specificity,
  ))
    for (const element of elements) styles.set(element, [...(styles.get(element) ?? []), ...declarations]);
  for (const [element, declarations] of styles) {
    const own = [...styleOf(element)];
    const all = [
      ...declarations.filter((each) => !isImportant(each)),
      ...own,
      ...declarations.filter(isImportant),
    ];
    // Of several declarations of a property, the last one applies.
    element.setAttribute('style', writeStyle(readStyle(writeStyle(all))));
  }
}

/** Converts `<body>` to a box around the mail, if it has a style. */
function convertBody(body: HTMLElement): string {
  const [background, color] = [body.getAttribute('bgcolor'), body.getAttribute('text')];
  const style = writeStyle([
    ...(background ? [['background-color', background] as const] : []),
    ...(color ? [['color', color] as const] : []),
    ...[...styleOf(body)].filter(([name, value]) => !PAGE_PROPERTIES.test(name) || !PAGE_VALUES.test(value)),
  ]);
  const linkColor = body.getAttribute('link');
  if (linkColor) for (const link of body.querySelectorAll('a[href]')) addStyle(link, `color:${linkColor}`);
  if (!style && !body.dir) return body.innerHTML;
  const box = body.ownerDocument.createElement('div');
  if (style) box.setAttribute('style', style);
  if (body.dir) box.dir = body.dir;
  box.append(...body.childNodes);
  return box.outerHTML;
}

/**
 * Moves the styles of a mail's page, which sanitizing removes, to its elements: those of style sheets and of `<body>`.
 */
export function inlinePageStyles(html: string): string {
  if (!/<(?:body|style)\b/i.test(html)) return html;
  const page = new DOMParser().parseFromString(limitElements(html), 'text/html');
  inlineStyleSheets(page);
  return convertBody(page.body);
}
