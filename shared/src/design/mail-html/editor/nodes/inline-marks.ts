import { Mark as MarkExtension } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import type { Mark, Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { toDomAttributes, getOriginalStyle } from './block-formatting';

const styleAttribute = { default: null, parseHTML: getOriginalStyle };

/** Font and colours of text, which cannot be changed in the toolbar. */
export const InlineStyle = MarkExtension.create({
  name: 'inlineStyle',
  // Outside of marks such as bold, so that the toolbar's formatting takes precedence.
  priority: 900,
  addAttributes: () => ({ style: { ...styleAttribute, rendered: false } }),
  parseHTML: () => [{ tag: 'span[style]' }],
  renderHTML: ({ mark }) => ['span', toDomAttributes({ style: mark.attrs['style'] as string }), 0],
});

const linkOf = (text: Node | null | undefined): Mark | undefined =>
  text?.marks.find(({ type, attrs }) => type.name === 'link' && attrs['style']);

/** The styled link that contains all of the texts. */
function sharedLink(texts: readonly Node[]): Mark | undefined {
  const link = linkOf(texts[0]);
  return link && texts.every(({ marks }) => link.isInSet(marks)) ? link : undefined;
}

/** Whether the style of a link makes it look like a button. */
export const isButton = (style: unknown): boolean =>
  typeof style === 'string' && /(?:^|;)\s*(?:padding|background|border)/i.test(style);

/**
 * The button to which typed text belongs: a styled link that fills the line, or one with a box style within other text.
 */
function findButton(doc: Node, from: number, to: number): Mark | undefined {
  const [start, end] = [doc.resolve(from), doc.resolve(to)];
  if (!start.parent.isTextblock || !start.sameParent(end)) return undefined;
  const link = linkOf(end.nodeBefore);
  const isReplaced = from === to || (link && start.nodeAfter && link.isInSet(start.nodeAfter.marks));
  return (
    sharedLink(start.parent.children) ??
    (link && isReplaced && isButton(link.attrs['style']) ? link : undefined)
  );
}

/**
 * Extends a button with the text typed in it. By default text typed at the end of a link is not part of it, and a link
 * is removed together with its text.
 */
const typingInButtons = new Plugin({
  props: {
    handleTextInput: (view, from, to, text, insert) => {
      const button = findButton(view.state.doc, from, to);
      if (button) view.dispatch(insert().addMark(from, from + text.length, button));
      return button !== undefined;
    },
  },
  // Keeps the marks of an emptied button for the next typed text.
  appendTransaction: (transactions, before, { selection, tr }) => {
    const { $from, empty } = selection;
    const isEmptied = empty && $from.parent.isTextblock && $from.parent.childCount === 0;
    if (!isEmptied || !transactions.some(({ docChanged }) => docChanged)) return null;
    // Stored marks would interrupt a composition.
    if (transactions.some((transaction) => transaction.getMeta('composition'))) return null;
    const line = before.selection.$from;
    const isSame = line.parent.isTextblock && line.start() === $from.pos;
    return isSame && sharedLink(line.parent.children)
      ? tr.setStoredMarks(line.parent.firstChild?.marks ?? null)
      : null;
  },
});

/** A link that preserves its style, as links can be designed as buttons. */
export const MailLink = Link.extend({
  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), typingInButtons];
  },
  addAttributes() {
    return {
      ...this.parent?.(),
      style: {
        ...styleAttribute,
        renderHTML: ({ style }: Record<string, unknown>) =>
          style ? toDomAttributes({ style: style as string }) : {},
      },
      /** Distinguishes a button from its neighbour. */
      isSecond: {
        default: false,
        parseHTML: (link: HTMLElement) => link.dataset['second'] !== undefined,
        renderHTML: ({ isSecond }: Record<string, unknown>) => (isSecond ? { 'data-second': '' } : {}),
      },
    };
  },
});
