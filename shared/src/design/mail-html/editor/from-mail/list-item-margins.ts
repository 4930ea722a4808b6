import { addStyle, styleOf } from '../style';

/** Adds the default margin to paragraphs in list items, as the paragraphs that the editor adds there have none. */
export function addListItemMargins(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll('li > p'))
    if (![...styleOf(paragraph).keys()].some((name) => name.startsWith('margin')))
      addStyle(paragraph, 'margin:1em 0');
}
