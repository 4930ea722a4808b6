import { Extension } from '@tiptap/core';

/** Of a paragraph in a list the list tells it. */
const readDirection = (element: HTMLElement): 'rtl' | null =>
  element.closest('[dir]')?.getAttribute('dir')?.toLowerCase() === 'rtl' && !element.closest('li')
    ? 'rtl'
    : null;

/** Arabic and Hebrew mails run from the right. Without it their lines reach the customer in disorder. */
export const RightToLeft = Extension.create({
  name: 'rightToLeft',
  addGlobalAttributes: () => [
    {
      types: ['paragraph', 'heading', 'blockquote', 'bulletList', 'orderedList'],
      attributes: { dir: { default: null, parseHTML: readDirection } },
    },
  ],
});
