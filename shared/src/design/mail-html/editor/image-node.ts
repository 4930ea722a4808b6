import { Node, type JSONContent } from '@tiptap/core';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { base64ToUint8Array } from '@/platform/files/base64';
import { ImageNodeView } from './ImageNodeView';

export const RT_IMAGE_NODE_NAME = 'image';

const readPixelWidth = (text: string | null): number => Number(/\d+/.exec(text ?? '')?.[0] ?? 0);

/**
 * For images in the HTML of a node. The engine puts it into a detached element before and after React renders the node, and the
 * browser would request the stored source.
 */
export const NOT_LOADED = { loading: 'lazy' };

/** A block image with a width and an optional link. */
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
    // The text alignment of the image's line.
    side: { default: null, rendered: false, parseHTML: (image) => image.dataset['side'] ?? null },
    // 0 means the natural width.
    width: {
      default: 0,
      parseHTML: (image) => readPixelWidth(image.getAttribute('width')) || readPixelWidth(image.style.width),
    },
  }),
  // Excludes local paths (pasted from Word) and references to mail attachments, which recipients cannot load.
  parseHTML: () => [{ tag: 'img[src]:not([src^="file:" i], [src^="blob:" i], [src^="cid:" i])' }],
  renderHTML({ node }) {
    const { src, alt, href, width, side } = node.attrs as Record<'src' | 'alt' | 'href', string> & {
      width: number;
      side: string | null;
    };
    const alignment = side ? `text-align:${side};` : '';
    const size =
      width > 0 ? { width, style: `width:${width}px;max-width:100%;height:auto;${alignment}` } : undefined;
    const image = [
      'img',
      {
        ...NOT_LOADED,
        src,
        alt,
        'data-rt-image': '1',
        ...(size ?? { style: `max-width:100%;height:auto;${alignment}` }),
      },
    ] as const;
    return href.trim() ? ['a', { href, target: '_blank', rel: 'noreferrer' }, image] : image;
  },
  addNodeView: () => ReactNodeViewRenderer(ImageNodeView),
});

/** Decodes an image from a data URL; returns null for other addresses. */
export function decodeInlineImage(src: unknown): File | null {
  const [, type = '', kind, content = ''] =
    /^data:(image\/([\w+.-]+));base64,(.+)$/is.exec(typeof src === 'string' ? src : '') ?? [];
  try {
    return kind ? new File([base64ToUint8Array(content)], `image.${kind}`, { type }) : null;
  } catch {
    return null;
  }
}

/** Counts the images of a document, including blocks that contain one. */
export function countDocImages(node: JSONContent): number {
  const { src, imageSrc } = node.attrs ?? {};
  const own = node.type === RT_IMAGE_NODE_NAME || src || imageSrc ? 1 : 0;
  return (node.content ?? []).reduce((sum, child) => sum + countDocImages(child), own);
}
