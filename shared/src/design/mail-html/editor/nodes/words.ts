import { Mark as MarkExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import type { Mark } from '@tiptap/pm/model';
import { Plugin, type EditorState } from '@tiptap/pm/state';
import { drawn, writtenStyle } from './look';

const styleOf = { default: null, parseHTML: writtenStyle };

/** Font, colour and ground of words. There are no buttons for them. */
export const WordLook = MarkExtension.create({
  name: 'look',
  // Outside of bold and the like, so that the toolbar's formats win.
  priority: 900,
  addAttributes: () => ({ style: { ...styleOf, rendered: false } }),
  parseHTML: () => [{ tag: 'span[style]' }],
  renderHTML: ({ mark }) => ['span', drawn({ style: mark.attrs['style'] as string }), 0],
});

/** The marks of a button whose end, and that of its line, is at the caret: what is typed there belongs to it. */
function marksOfButton({ selection: { $from, empty }, storedMarks }: EditorState): readonly Mark[] | null {
  const marks = $from.nodeAfter ? [] : ($from.nodeBefore?.marks ?? []);
  const isButton = marks.some(({ type, attrs }) => type.name === 'link' && attrs['style']);
  return empty && isButton && !storedMarks ? marks : null;
}

/** A link that looks like a button keeps that on itself. */
export const MailLink = Link.extend({
  addProseMirrorPlugins() {
    const takeButtonText = new Plugin({
      appendTransaction: (transactions, _, state) => {
        const isNew = transactions.some(({ docChanged, selectionSet }) => docChanged || selectionSet);
        // Other marks would interrupt an input method.
        const isComposing = transactions.some((transaction) => transaction.getMeta('composition'));
        const marks = isNew && !isComposing ? marksOfButton(state) : null;
        return marks && state.tr.setStoredMarks(marks);
      },
    });
    return [...(this.parent?.() ?? []), takeButtonText];
  },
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
