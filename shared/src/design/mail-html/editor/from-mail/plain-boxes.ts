import { renamed } from '../dom';
import { addStyle } from '../style';

/** Boxes that are drawn as a `div` with this style is. */
const BOXES: Readonly<Record<string, string>> = {
  address: 'font-style:italic',
  article: '',
  aside: '',
  center: '',
  dd: 'margin-left:40px',
  dl: 'margin:1em 0',
  dt: '',
  fieldset: '',
  figcaption: '',
  figure: 'margin:1em 40px',
  footer: '',
  header: '',
  main: '',
  nav: '',
  section: '',
};

/** Breaks and blanks of a preformatted text; one with nothing but text is a code block. */
function spellOutLines(text: HTMLElement): void {
  const walker = text.ownerDocument.createTreeWalker(text, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  for (const node of texts) {
    const lines = node.data
      .replaceAll('\t', '    ')
      .replaceAll(' ', '\u00A0')
      .split(/\r\n?|\n/);
    node.replaceWith(
      ...lines.flatMap((line, index) => (index ? [text.ownerDocument.createElement('br'), line] : [line])),
    );
  }
}

/** One kind of box in place of all that HTML has. */
export function plainBoxes(body: HTMLElement): void {
  for (const box of body.querySelectorAll<HTMLElement>(Object.keys(BOXES).join())) {
    const look = BOXES[box.localName];
    if (look) addStyle(box, look);
    // Unlike a style, this also moves tables.
    if (box.localName === 'center') box.setAttribute('align', 'center');
    renamed(box, 'div');
  }
  for (const text of body.querySelectorAll<HTMLElement>('pre'))
    if (text.querySelector(':not(code)')) {
      spellOutLines(text);
      addStyle(text, 'margin:1em 0;font-family:monospace');
      renamed(text, 'div');
    }
}
