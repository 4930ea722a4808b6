import page from './small-page.html?raw';

/** A page with a question and its buttons, in place of one of another company. */
export const smallPage = (title: string, content: string): string =>
  page.replace('{title}', title).replace('{content}', () => content);
