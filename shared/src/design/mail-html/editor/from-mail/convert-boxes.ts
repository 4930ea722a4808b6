import { renameElement, splitAtLineBreaks, textsIn } from '../dom';
import { addStyle } from '../style';

/** Box elements, and the style with which a `div` looks the same. */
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

/** Converts line breaks and spaces of preformatted text to `<br>` and non-breaking spaces. */
function convertWhitespace(box: HTMLElement): void {
  for (const text of textsIn(box)) {
    text.data = text.data.replaceAll('\t', '    ').replaceAll(' ', '\u00A0');
    splitAtLineBreaks(text);
  }
}

/**
 * Converts all box elements to `div`. `pre` with formatted text is converted as well; with plain text it is a code
 * block.
 */
export function convertBoxes(body: HTMLElement): void {
  for (const box of body.querySelectorAll<HTMLElement>(Object.keys(BOXES).join())) {
    const style = BOXES[box.localName];
    if (style) addStyle(box, style);
    // In contrast to `text-align`, this also centres tables.
    if (box.localName === 'center') box.setAttribute('align', 'center');
    renameElement(box, 'div');
  }
  for (const text of body.querySelectorAll<HTMLElement>('pre'))
    if (text.querySelector(':not(code)')) {
      convertWhitespace(text);
      addStyle(text, 'margin:1em 0;font-family:monospace');
      renameElement(text, 'div');
    }
}
