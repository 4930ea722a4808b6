import { Extension, Node } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import type { NodeView } from '@tiptap/pm/view';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { NOT_LOADED } from '../editor/image-node';
import { sanitizeRichTextHtml } from '../sanitize';
import { DEFAULT_SIGNATURE_IMAGE_WIDTH, DEFAULT_SPACER_HEIGHT } from './limits';
import { DividerNodeView, LayoutNodeView, RawNodeView, SpacerNodeView } from './node-views';
import { htmlToSignaturePlainText } from './signature-plain-text';

// The HTML of these nodes serves copying and pasting inside the editor only; it is never stored.

const createLayoutView = ReactNodeViewRenderer(LayoutNodeView);

/**
 * Lets the engine handle copy and cut when the selection starts at the logo; the browser would copy the rendered
 * elements.
 */
function copyAsBlock(view: NodeView): NodeView {
  const stopEvent = view.stopEvent?.bind(view);
  view.stopEvent = (event) => !['copy', 'cut'].includes(event.type) && stopEvent?.(event) === true;
  return view;
}

const SignatureLayout = Node.create({
  name: 'signatureLayout',
  group: 'block',
  content: 'paragraph+',
  isolating: true,
  defining: true,
  addAttributes: () => ({
    imageSrc: { default: '' },
    imageAlt: { default: '' },
    imageWidth: {
      default: DEFAULT_SIGNATURE_IMAGE_WIDTH,
      parseHTML: (element) => Number(element.getAttribute('imagewidth')) || DEFAULT_SIGNATURE_IMAGE_WIDTH,
    },
    imageHref: { default: '' },
  }),
  parseHTML: () => [
    {
      tag: 'div[data-sig-layout="1"]',
      contentElement: (layout) => layout.querySelector<HTMLElement>(':scope > div') ?? layout,
    },
  ],
  // Mails do not support this block and use only the logo and the text.
  renderHTML({ HTMLAttributes, node }) {
    const { imageSrc: src, imageAlt: alt, imageWidth: width } = node.attrs;
    const logo = src ? [['img', { ...NOT_LOADED, src, alt, width }]] : [];
    return ['div', { ...HTMLAttributes, 'data-sig-layout': '1' }, ...logo, ['div', 0]];
  },
  addNodeView: () => (props) => copyAsBlock(createLayoutView(props)),
});

const SignatureDivider = Node.create({
  name: 'signatureDivider',
  group: 'block',
  atom: true,
  selectable: true,
  parseHTML: () => [{ tag: 'hr[data-sig-divider="1"]' }],
  renderHTML: () => ['hr', { 'data-sig-divider': '1' }],
  addNodeView: () => ReactNodeViewRenderer(DividerNodeView),
});

const SignatureSpacer = Node.create({
  name: 'signatureSpacer',
  group: 'block',
  atom: true,
  selectable: true,
  addAttributes: () => ({
    height: {
      default: DEFAULT_SPACER_HEIGHT,
      parseHTML: (element) => Number(element.getAttribute('height')) || DEFAULT_SPACER_HEIGHT,
    },
  }),
  parseHTML: () => [{ tag: 'div[data-sig-spacer="1"]' }],
  renderHTML: ({ HTMLAttributes }) => ['div', { ...HTMLAttributes, 'data-sig-spacer': '1' }],
  addNodeView: () => ReactNodeViewRenderer(SpacerNodeView),
});

const SignatureRaw = Node.create({
  name: 'signatureRaw',
  group: 'block',
  atom: true,
  selectable: true,
  addAttributes: () => ({
    row: {
      default: '',
      // Sanitized, because any web page can put such an element on the clipboard.
      parseHTML: (element) => sanitizeRichTextHtml(element.getAttribute('row') ?? ''),
    },
  }),
  parseHTML: () => [{ tag: 'div[data-sig-raw="1"]' }],
  // Mails use only the text.
  renderHTML({ HTMLAttributes, node }) {
    const lines = htmlToSignaturePlainText(node.attrs['row'] as string).split('\n');
    return ['div', { ...HTMLAttributes, 'data-sig-raw': '1' }, ...lines.map((line) => ['div', line])];
  },
  addNodeView: () => ReactNodeViewRenderer(RawNodeView),
});

/** Preserves the alignment of stored signatures, which cannot be changed in the toolbar. */
const SignatureAlign = Extension.create({
  name: 'signatureAlign',
  // Shows the text with the margins that it has in the mail.
  addProseMirrorPlugins: () => [new Plugin({ props: { attributes: { class: 'signature-surface' } } })],
  addGlobalAttributes: () => [
    {
      types: ['paragraph'],
      attributes: {
        textAlign: {
          default: 'left',
          parseHTML: (element) => element.style.textAlign || element.getAttribute('align') || 'left',
          renderHTML: ({ textAlign }) =>
            textAlign === 'center' || textAlign === 'right' ? { style: `text-align:${textAlign}` } : {},
        },
      },
    },
  ],
});

export const SIGNATURE_NODES = [
  SignatureLayout,
  SignatureDivider,
  SignatureSpacer,
  SignatureRaw,
  SignatureAlign,
];
