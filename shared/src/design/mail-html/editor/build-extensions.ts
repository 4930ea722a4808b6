import type { AnyExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { Underline } from '@tiptap/extension-underline';
import { StarterKit } from '@tiptap/starter-kit';
import { RightToLeft } from './direction';
import type { RichTextFeature } from './editor-props';
import { RichTextImageNode } from './image-node';
import { WriteBelowBlocks } from './insert-block';
import { KeptLooks } from './kept-looks';
import { RichTextTableNode } from './table-node';
import { UndoneAlone } from './undone-alone';

/** What the document can hold. Marks, paragraphs and pictures always exist; features add the other blocks. */
export function buildExtensions(
  features: readonly RichTextFeature[],
  extraExtensions: readonly AnyExtension[] = [],
): AnyExtension[] {
  const only = (feature: RichTextFeature) => (features.includes(feature) ? {} : (false as const));
  return [
    StarterKit.configure({
      heading: features.includes('heading') ? { levels: [1, 2, 3] } : false,
      bulletList: only('bulletList'),
      orderedList: only('orderedList'),
      listItem: features.includes('bulletList') || features.includes('orderedList') ? {} : false,
      blockquote: only('blockquote'),
      code: only('codeBlock'),
      codeBlock: only('codeBlock'),
      horizontalRule: only('horizontalRule'),
      // A line to go on writing is only needed after blocks that Enter does not leave.
      trailingNode: { notAfter: ['heading', 'bulletList', 'orderedList', 'blockquote'] },
      link: false,
      underline: false,
    }),
    Underline,
    Link.configure({ openOnClick: false, autolink: false }),
    RichTextImageNode,
    RichTextTableNode,
    RightToLeft,
    KeptLooks,
    WriteBelowBlocks,
    UndoneAlone,
    ...extraExtensions,
  ];
}
