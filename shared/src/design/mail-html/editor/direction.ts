import { Extension } from '@tiptap/core';

function readDirection(element: HTMLElement): 'rtl' | 'ltr' | null {
  const own = element.dir.toLowerCase();
  if (own === 'rtl') return own;
  // Left-to-right is the default; needed only inside of right-to-left text.
  return own === 'ltr' && element.parentElement?.closest('[dir="rtl" i]') ? own : null;
}

export const BLOCKS_WITH_DIRECTION = [
  'paragraph',
  'heading',
  'blockquote',
  'bulletList',
  'orderedList',
  'frame',
  'pageFrame',
  'table',
  'tableRow',
  'tableCell',
  'tableHeader',
];

/** Preserves the direction of Arabic and Hebrew text. */
export const RightToLeft = Extension.create({
  name: 'rightToLeft',
  addGlobalAttributes: () => [
    {
      types: BLOCKS_WITH_DIRECTION,
      attributes: { dir: { default: null, parseHTML: readDirection } },
    },
  ],
});
