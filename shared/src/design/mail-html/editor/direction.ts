import { Extension } from '@tiptap/core';

function readDirection(element: HTMLElement): 'rtl' | 'ltr' | null {
  const own = element.dir.toLowerCase();
  if (own === 'rtl') return own;
  // From the left is what everything runs without it.
  return own === 'ltr' && element.parentElement?.closest('[dir="rtl" i]') ? own : null;
}

/** Arabic and Hebrew mails run from the right. Without it their lines reach the customer in disorder. */
export const RightToLeft = Extension.create({
  name: 'rightToLeft',
  addGlobalAttributes: () => [
    {
      types: [
        'paragraph',
        'heading',
        'blockquote',
        'bulletList',
        'orderedList',
        'frame',
        'table',
        'tableRow',
        'tableCell',
        'tableHeader',
      ],
      attributes: { dir: { default: null, parseHTML: readDirection } },
    },
  ],
});
