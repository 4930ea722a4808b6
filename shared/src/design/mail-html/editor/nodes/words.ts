import { Mark } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { drawn } from './look';

const styleOf = { default: null, parseHTML: (element: HTMLElement) => element.getAttribute('style') };

/** Font, colour and ground of words. There are no buttons for them. */
export const WordLook = Mark.create({
  name: 'look',
  // Outside of bold and the like, so that the toolbar's formats win.
  priority: 900,
  addAttributes: () => ({ style: { ...styleOf, rendered: false } }),
  parseHTML: () => [{ tag: 'span[style]' }],
  renderHTML: ({ mark }) => ['span', drawn({ style: mark.attrs['style'] as string }), 0],
});

/** A link that looks like a button keeps that on itself. */
export const MailLink = Link.extend({
  addAttributes() {
    return {
      ...this.parent?.(),
      style: {
        ...styleOf,
        renderHTML: ({ style }: Record<string, unknown>) => (style ? drawn({ style: style as string }) : {}),
      },
    };
  },
});
