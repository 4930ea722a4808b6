import { addStyle, styleOf } from '../style';

/** The engine has a paragraph in each list item, without a distance. Those of the author have one. */
export function spacedItems(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll('li > p'))
    if (![...styleOf(paragraph).keys()].some((name) => name.startsWith('margin')))
      addStyle(paragraph, 'margin:1em 0');
}
