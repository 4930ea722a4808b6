import type { AnyExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { Underline } from '@tiptap/extension-underline';
import { CopiedLines } from './copied-lines';
import { RightToLeft } from './direction';
import { EMAIL_BASIC_FEATURES, type RichTextEditorProps } from './editor-props';
import { RichTextImageNode } from './image-node';
import { ProtectSelectedBlock } from './protect-selected-block';
import { BLOCKS_LEFT_BY_ENTER } from './nodes/trailing-paragraph';
import { JoinOnBackspace } from './nodes/join-on-backspace';
import { BlockFormatting } from './nodes/block-formatting';
import { BoldWeight } from './nodes/bold-weight';
import { NewLines } from './nodes/new-lines';
import { Picture } from './nodes/picture';
import { TABLES } from './nodes/tables';
import { Frame, PageFrame, Paragraph, UntouchedBlock, UntouchedText } from './nodes/text-nodes';
import { MailLink, InlineStyle } from './nodes/inline-marks';
import { BasicBlocks } from './nodes/typed-lists';
import { createPasteExtension } from './pasted';
import { getSanitizer } from './stored-content';
import { SeparateUndoSteps } from './separate-undo-steps';

const LINKS = { openOnClick: false, autolink: false };

/** Nodes and marks for mail HTML; not used with a `contentConverter`. */
const MAIL_EXTENSIONS = [
  MailLink.configure(LINKS),
  InlineStyle,
  BlockFormatting,
  BoldWeight,
  NewLines,
  JoinOnBackspace,
  Frame,
  PageFrame,
  UntouchedBlock,
  UntouchedText,
  Picture,
  ...TABLES,
];

/** Builds the document schema. Marks, paragraphs and images always exist; features add the other blocks. */
export function buildExtensions({
  features = EMAIL_BASIC_FEATURES,
  extraExtensions = [],
  ...form
}: RichTextEditorProps): AnyExtension[] {
  const ifEnabled = (feature: (typeof features)[number]) =>
    features.includes(feature) ? {} : (false as const);
  return [
    BasicBlocks.configure({
      heading: ifEnabled('heading'),
      bulletList: ifEnabled('bulletList'),
      orderedList: ifEnabled('orderedList'),
      listItem: features.includes('bulletList') || features.includes('orderedList') ? {} : false,
      blockquote: ifEnabled('blockquote'),
      code: ifEnabled('codeBlock'),
      codeBlock: ifEnabled('codeBlock'),
      horizontalRule: ifEnabled('horizontalRule'),
      trailingNode: { notAfter: BLOCKS_LEFT_BY_ENTER },
      paragraph: false,
      link: false,
      underline: false,
    }),
    Paragraph,
    Underline,
    RichTextImageNode,
    RightToLeft,
    ProtectSelectedBlock,
    SeparateUndoSteps,
    CopiedLines,
    createPasteExtension(getSanitizer(form)),
    ...(form.contentConverter ? [Link.configure(LINKS)] : MAIL_EXTENSIONS),
    ...extraExtensions,
  ];
}
