import { Mark as MarkExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import type { Mark, Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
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

const linkOf = (text: Node | null | undefined): Mark | undefined =>
  text?.marks.find(({ type, attrs }) => type.name === 'link' && attrs['style']);

/** The styled link that all of these texts stand in. */
function sharedLink(texts: readonly Node[]): Mark | undefined {
  const link = linkOf(texts[0]);
  return link && texts.every(({ marks }) => link.isInSet(marks)) ? link : undefined;
}

const BOX = /(?:^|;)\s*(?:padding|background|border)/i;

/** The button that typed text belongs to: one that is all of the line, or a link with a box of its own beside others. */
function buttonAround(doc: Node, from: number, to: number): Mark | undefined {
  const [start, end] = [doc.resolve(from), doc.resolve(to)];
  if (!start.parent.isTextblock || !start.sameParent(end)) return undefined;
  const link = linkOf(end.nodeBefore);
  const isReplaced = from === to || (link && start.nodeAfter && link.isInSet(start.nodeAfter.marks));
  return (
    sharedLink(start.parent.children) ??
    (link && isReplaced && BOX.test(String(link.attrs['style'])) ? link : undefined)
  );
}

/** The engine ends a link at its last letter, and removes it with its whole text: buttons would lose what is typed there. */
const typingInButtons = new Plugin({
  props: {
    handleTextInput: (view, from, to, text, insert) => {
      const button = buttonAround(view.state.doc, from, to);
      if (button) view.dispatch(insert().addMark(from, from + text.length, button));
      return button !== undefined;
    },
  },
  // Keeps the marks of a button that was emptied for its next text.
  appendTransaction: (transactions, before, { selection, tr }) => {
    const { $from, empty } = selection;
    const isEmptied = empty && $from.parent.isTextblock && $from.parent.childCount === 0;
    if (!isEmptied || !transactions.some(({ docChanged }) => docChanged)) return null;
    // Stored marks would interrupt an input method.
    if (transactions.some((transaction) => transaction.getMeta('composition'))) return null;
    const line = before.selection.$from;
    const isSame = line.parent.isTextblock && line.start() === $from.pos;
    return isSame && sharedLink(line.parent.children)
      ? tr.setStoredMarks(line.parent.firstChild?.marks ?? null)
      : null;
  },
});

/** A link that looks like a button keeps that on itself. */
export const MailLink = Link.extend({
  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), typingInButtons];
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
