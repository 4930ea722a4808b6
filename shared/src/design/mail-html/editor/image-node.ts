import { Node, type JSONContent } from '@tiptap/core';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { ImageNodeView } from './ImageNodeView';

export const RT_IMAGE_NODE_NAME = 'image';

const readPixelWidth = (text: string | null): number => Number(/\d+/.exec(text ?? '')?.[0] ?? 0);

/** A picture standing in a line of its own, with a width and perhaps a link. */
export const RichTextImageNode = Node.create({
  name: RT_IMAGE_NODE_NAME,
  group: 'block',
  atom: true,
  draggable: true,
  selectable: true,

  addAttributes: () => ({
    src: { default: '', parseHTML: (image) => image.getAttribute('src') ?? '' },
    alt: { default: '', parseHTML: (image) => image.getAttribute('alt') ?? '' },
    href: { default: '', parseHTML: (image) => image.closest('a')?.getAttribute('href') ?? '' },
    // 0: as wide as the picture is.
    width: {
      default: 0,
      parseHTML: (image) => readPixelWidth(image.getAttribute('width')) || readPixelWidth(image.style.width),
    },
  }),
  // Word names pictures by their place on this computer, where no reader of a mail finds them.
  parseHTML: () => [{ tag: 'img[src]:not([src^="file:" i], [src^="blob:" i])' }],
  renderHTML({ node }) {
    const { src, alt, href, width } = node.attrs as Record<'src' | 'alt' | 'href', string> & {
      width: number;
    };
    const size = width > 0 ? { width, style: `width:${width}px;max-width:100%;height:auto;` } : undefined;
    const image = [
      'img',
      { src, alt, 'data-rt-image': '1', ...(size ?? { style: 'max-width:100%;height:auto;' }) },
    ] as const;
    return href.trim() ? ['a', { href, target: '_blank', rel: 'noreferrer' }, image] : image;
  },
  addNodeView: () => ReactNodeViewRenderer(ImageNodeView),
});

/** Pictures of a document: picture nodes and blocks that hold one. */
export function countDocImages(node: JSONContent): number {
  const { src, imageSrc } = node.attrs ?? {};
  const own = node.type === RT_IMAGE_NODE_NAME || src || imageSrc ? 1 : 0;
  return (node.content ?? []).reduce((sum, child) => sum + countDocImages(child), own);
}
