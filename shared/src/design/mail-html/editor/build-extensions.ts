import type { AnyExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { Underline } from '@tiptap/extension-underline';
import { StarterKit } from '@tiptap/starter-kit';
import { RightToLeft } from './direction';
import { EMAIL_BASIC_FEATURES, type RichTextEditorProps } from './editor-props';
import { RichTextImageNode } from './image-node';
import { WriteBelowBlocks } from './insert-block';
import { TAKE_TEXT_BELOW } from './nodes/last-line';
import { JoiningKeys } from './nodes/joining-keys';
import { BlockLooks } from './nodes/look';
import { NewLines } from './nodes/new-lines';
import { Picture } from './nodes/picture';
import { TABLES } from './nodes/tables';
import { Frame, Paragraph, UntouchedBlock, UntouchedText } from './nodes/text-nodes';
import { MailLink, WordLook } from './nodes/words';
import { pasting } from './pasted';
import { cleanerOf } from './stored-content';
import { SeparateUndoSteps } from './separate-undo-steps';

const LINKS = { openOnClick: false, autolink: false };

/** All that the mails of others consist of. A stored form of its own has none of it. */
const MAIL_ONLY = [
  MailLink.configure(LINKS),
  WordLook,
  BlockLooks,
  NewLines,
  JoiningKeys,
  Frame,
  UntouchedBlock,
  UntouchedText,
  Picture,
  ...TABLES,
];

/** What the document can hold. Marks, paragraphs and pictures always exist; features add the other blocks. */
export function buildExtensions({
  features = EMAIL_BASIC_FEATURES,
  extraExtensions = [],
  ...form
}: RichTextEditorProps): AnyExtension[] {
  const only = (feature: (typeof features)[number]) => (features.includes(feature) ? {} : (false as const));
  return [
    StarterKit.configure({
      heading: only('heading'),
      bulletList: only('bulletList'),
      orderedList: only('orderedList'),
      listItem: features.includes('bulletList') || features.includes('orderedList') ? {} : false,
      blockquote: only('blockquote'),
      code: only('codeBlock'),
      codeBlock: only('codeBlock'),
      horizontalRule: only('horizontalRule'),
      trailingNode: { notAfter: TAKE_TEXT_BELOW },
      paragraph: false,
      link: false,
      underline: false,
    }),
    Paragraph,
    Underline,
    RichTextImageNode,
    RightToLeft,
    WriteBelowBlocks,
    SeparateUndoSteps,
    pasting(cleanerOf(form)),
    ...(form.contentConverter ? [Link.configure(LINKS)] : MAIL_ONLY),
    ...extraExtensions,
  ];
}
