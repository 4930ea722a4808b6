import { Node, type Editor } from '@tiptap/core';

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

/** Whether a hidden part is beside the caret; it must not be deleted by accident. */
function isBesideHidden({ state: { selection }, view }: Editor, side: -1 | 1): boolean {
  const { $from, empty } = selection;
  if (!empty || !$from.depth || $from.pos !== (side < 0 ? $from.start() : $from.end())) return false;
  const position = $from.doc.resolve(side < 0 ? $from.before() : $from.after());
  const part = side < 0 ? position.nodeBefore : position.nodeAfter;
  if (part?.type.name !== 'untouchedBlock') return false;
  const element = view.nodeDOM(side < 0 ? position.pos - part.nodeSize : position.pos);
  return element instanceof HTMLElement && element.getBoundingClientRect().height === 0;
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
    Backspace: ({ editor }) => isBesideHidden(editor, -1),
    Delete: ({ editor }) => isBesideHidden(editor, 1),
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
