import { Node, type Editor } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import { Plugin, Selection } from '@tiptap/pm/state';

/**
 * The form in which a line is stored: a `p`, a `div`, or bare text of its cell. Lines created in the editor are 'new';
 * their element depends on their position.
 */
type LineTag = 'p' | 'div' | 'bare' | 'new';

export const Paragraph = Node.create({
  name: 'paragraph',
  priority: 1000,
  group: 'block',
  content: 'inline*',
  addAttributes: () => ({
    tag: {
      default: 'new',
      rendered: false,
      parseHTML: ({ localName, dataset }): LineTag => {
        if (dataset['new'] !== undefined) return 'new';
        return dataset['bare'] !== undefined ? 'bare' : localName === 'div' ? 'div' : 'p';
      },
    },
  }),
  parseHTML: () => [{ tag: 'p' }, { tag: 'div[data-line]' }],
  renderHTML: ({ node, HTMLAttributes }) => {
    const tag = node.attrs['tag'] as LineTag;
    if (tag === 'p') return ['p', HTMLAttributes, 0];
    if (tag === 'new') return ['p', { ...HTMLAttributes, 'data-new': '' }, 0];
    return ['div', { ...HTMLAttributes, 'data-line': '', ...(tag === 'bare' && { 'data-bare': '' }) }, 0];
  },
});

/** A styled box that contains blocks. */
export const Frame = Node.create({
  name: 'frame',
  group: 'block',
  content: 'block+',
  isolating: true,
  parseHTML: () => [{ tag: 'div[data-frame]', priority: 60 }],
  renderHTML: ({ HTMLAttributes }) => ['div', { ...HTMLAttributes, 'data-frame': '' }, 0],
});

/** The box around a whole mail, with the font of its page. No text can follow it, as it would have another font. */
export const PageFrame = Frame.extend({
  name: 'pageFrame',
  parseHTML: () => [{ tag: 'div[data-page]', priority: 65 }],
  renderHTML: ({ HTMLAttributes }) => ['div', { ...HTMLAttributes, 'data-frame': '', 'data-page': '' }, 0],
  addProseMirrorPlugins: () => [
    new Plugin({
      // Pressing the space below sets the caret at the end of the text.
      appendTransaction: (_transactions, _before, { selection, doc, tr }) =>
        selection instanceof GapCursor &&
        selection.$from.depth === 0 &&
        doc.firstChild?.type.name === 'pageFrame'
          ? tr.setSelection(Selection.near(selection.$from, selection.from ? -1 : 1))
          : null,
    }),
  ],
});

const isInvisible = (element: globalThis.Node | null): boolean =>
  element instanceof HTMLElement && element.getBoundingClientRect().height === 0;

/** Whether the caret is at the start of a line below a hidden part. */
function isBelowHidden({ state: { selection, doc }, view }: Editor): boolean {
  const { $from: caret, empty } = selection;
  if (!empty || !caret.depth || caret.pos !== caret.start()) return false;
  const end = caret.before();
  const part = doc.resolve(end).nodeBefore;
  return part?.type.name === 'untouchedBlock' && isInvisible(view.nodeDOM(end - part.nodeSize));
}

/** Whether the caret is at the end of a line above a hidden part. */
function isAboveHidden({ state: { selection, doc }, view }: Editor): boolean {
  const { $from: caret, empty } = selection;
  if (!empty || !caret.depth || caret.pos !== caret.end()) return false;
  const start = caret.after();
  return doc.resolve(start).nodeAfter?.type.name === 'untouchedBlock' && isInvisible(view.nodeDOM(start));
}

/** Hidden and empty parts, which are preserved but cannot be edited. */
const untouched = { atom: true, selectable: false, isolating: true } as const;
export const UntouchedBlock = Node.create({
  name: 'untouchedBlock',
  ...untouched,
  group: 'block',
  content: 'block+',
  parseHTML: () => [{ tag: 'div[data-untouched]', priority: 70 }],
  renderHTML: () => ['div', { 'data-untouched': '', contenteditable: 'false' }, 0],
  addKeyboardShortcuts: () => ({
    // Returning true ignores the key: it would delete a part that the user cannot see.
    Backspace: ({ editor }) => isBelowHidden(editor),
    Delete: ({ editor }) => isAboveHidden(editor),
  }),
});
export const UntouchedText = Node.create({
  name: 'untouchedText',
  ...untouched,
  group: 'inline',
  inline: true,
  content: 'inline*',
  parseHTML: () => [{ tag: 'span[data-untouched]', priority: 70 }],
  renderHTML: () => ['span', { 'data-untouched': '', contenteditable: 'false' }, 0],
});
