const FIRST_LETTER = /\p{L}/u;
const RIGHT_TO_LEFT = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;

/** Sets the missing directions of blocks, determined by their first letter as in the editor. */
export function addDirections(body: HTMLElement): void {
  for (const block of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6,ul,ol')) {
    if (block.closest('[dir]')) continue;
    const [letter = ''] = FIRST_LETTER.exec(block.textContent) ?? [];
    if (RIGHT_TO_LEFT.test(letter)) block.dir = 'rtl';
  }
}
