/*
 * Turns stored signature HTML into the document that the editor shows. The HTML is parsed to
 * blocks, and blockNode makes exactly one node of each, so their order is kept. Text, images and
 * columns are first checked for content that the editor can handle; a block that fails becomes a
 * signatureRaw node with its finished row, which docToCanonical later inserts as it stands.
 */
import { blockRawHtml, textBlockInner } from './canonical-rows';
import { isFullyEditable } from './is-fully-editable';
import { clampImageWidth } from './limits';
import { paragraphNode } from './paragraph-node';
import { parseSignatureHtml } from './parse-signature-html';
import { withAlign } from './read-cells';
import type { SignatureBlock, SignatureColumnsBlock, SignatureSide } from './signature-block';
import type { SignatureDocNode } from './signature-doc';
import { isSigimgSrc } from './stored-image';

/**
 * An image with another kind of address, such as a relative one, is kept as a preserved row.
 */
const isShownFromAddress = (src: string): boolean => isSigimgSrc(src) || /^https?:\/\//i.test(src);

const preserved = (block: SignatureBlock): SignatureDocNode => ({
  type: 'signatureRaw',
  attrs: { row: blockRawHtml(block) },
});

/** Stored columns do not support an alignment, so it is written into the HTML of the side. */
const alignedSide = (side: SignatureSide): SignatureSide =>
  side.type === 'text' && side.align !== 'left'
    ? { ...side, align: 'left', rawHtml: withAlign(textBlockInner(side), side.align) }
    : side;

function columnsNode(block: SignatureColumnsBlock): SignatureDocNode {
  const { ratio, left, right } = block;
  // A signatureLayout node has no attribute for its ratio, and layoutRow writes '1:3' with the
  // logo on the left, so other arrangements would be changed on saving. An empty src is allowed,
  // as the layout can be shown without a logo.
  const editable =
    ratio === '1:3' &&
    left.type === 'image' &&
    (!left.src || isShownFromAddress(left.src)) &&
    right.type === 'text' &&
    right.align === 'left' &&
    isFullyEditable(textBlockInner(right));
  if (!editable) return preserved({ ...block, left: alignedSide(left), right: alignedSide(right) });
  return {
    type: 'signatureLayout',
    attrs: {
      imageSrc: left.src,
      imageAlt: left.alt,
      imageWidth: clampImageWidth(left.width),
      imageHref: left.href ?? '',
    },
    content: [paragraphNode(textBlockInner(right), right.align)],
  };
}

function blockNode(block: SignatureBlock): SignatureDocNode {
  switch (block.type) {
    case 'text': {
      const inner = textBlockInner(block);
      return isFullyEditable(inner) ? paragraphNode(inner, block.align) : preserved(block);
    }
    case 'image': {
      const { src, alt, width, href = '' } = block;
      return isShownFromAddress(src)
        ? { type: 'image', attrs: { src, alt, width: clampImageWidth(width), href } }
        : preserved(block);
    }
    case 'divider':
      return { type: 'signatureDivider' };
    case 'spacer':
      // The height is passed on unclamped; SpacerNodeView and spacerRow clamp it when they use it.
      return { type: 'signatureSpacer', attrs: { height: block.height } };
    case 'columns':
      return columnsNode(block);
    case 'raw':
      return preserved(block);
  }
}

/** Converts a stored signature to the editor's document. Unsupported content becomes a preserved row. */
export function canonicalToDoc(stored: string): SignatureDocNode {
  const content = parseSignatureHtml(stored).map(blockNode);
  // An empty signature still gets one paragraph to type in. docToCanonical skips it while it is
  // empty, so the stored form stays ''.
  return { type: 'doc', content: content.length > 0 ? content : [{ type: 'paragraph' }] };
}
