import { Node } from '@tiptap/core';
import { resolveStoredImageSrc } from '../../signature/stored-image';
import { NOT_LOADED } from '../image-node';

/** An inline image within text or a cell. Block images are `RichTextImageNode`s. */
export const Picture = Node.create({
  name: 'picture',
  group: 'inline',
  inline: true,
  draggable: true,
  addAttributes: () => ({ src: { default: '' }, alt: { default: null } }),
  parseHTML: () => [{ tag: 'img[data-inline]', priority: 60 }],
  renderHTML: ({ HTMLAttributes }) => ['img', { ...NOT_LOADED, ...HTMLAttributes, 'data-inline': '' }],
  addNodeView:
    () =>
    ({ HTMLAttributes }) => {
      const dom = document.createElement('img');
      for (const [name, value] of Object.entries(HTMLAttributes))
        if (value !== null && value !== undefined) dom.setAttribute(name, String(value));
      dom.src = resolveStoredImageSrc(dom.getAttribute('src') ?? '');
      return { dom };
    },
});
