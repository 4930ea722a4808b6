import { Extension } from '@tiptap/core';
import { DOMSerializer, Fragment, Slice, type Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { CellSelection } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';
import { unwrap } from './dom';
import { restoreOriginalStyles } from './to-mail';
import { addMissingBreaks } from './to-mail/normalize-lines';

/** The comment that ends content copied in an editor. Browsers copy no comments from web pages. */
export const COPIED_HERE = 'copied-here';

/** Copies lines as they are stored: with their original styles, and empty ones with a break, as they would be lost. */
class CopiedSerializer extends DOMSerializer {
  override serializeFragment(
    ...[fragment, options, target]: Parameters<DOMSerializer['serializeFragment']>
  ): HTMLElement | DocumentFragment {
    const copied = super.serializeFragment(fragment, options, target);
    if (!target) {
      restoreOriginalStyles(copied);
      // Signatures are stored without empty lines.
      if ('frame' in this.nodes) addMissingBreaks(copied);
      for (const part of copied.querySelectorAll('[data-untouched]')) unwrap(part);
      copied.append(new Comment(COPIED_HERE));
    }
    return copied;
  }
}

/** Converts lines typed in cells to `div`s: they have no margin there, and must have none where they are pasted. */
function keepLinesTight(node: Node, parent?: Node): Node {
  const isTight = node.attrs['tag'] === 'new' && /^table(?:Cell|Header)$/.test(parent?.type.name ?? '');
  if (isTight) return node.type.create({ ...node.attrs, tag: 'div' }, node.content);
  return node.isLeaf || node.isTextblock
    ? node
    : node.copy(Fragment.from(node.children.map((child) => keepLinesTight(child, node))));
}

/** Adds the table to copied cells, as its borders belong to it. By default only a whole table is copied with it. */
function addTable(slice: Slice, { state: { selection } }: EditorView): Slice {
  const isWhole = slice.content.firstChild?.type.name === 'table';
  if (isWhole || !(selection instanceof CellSelection)) return slice;
  const table = selection.$anchorCell.node(-1).copy(slice.content);
  return new Slice(Fragment.from(table), slice.openStart + 1, slice.openEnd + 1);
}

/** Copied lines look the same where they are pasted. */
export const CopiedLines = Extension.create({
  name: 'copiedLines',
  addProseMirrorPlugins() {
    const { nodes, marks } = DOMSerializer.fromSchema(this.editor.schema);
    return [
      new Plugin({
        props: {
          clipboardSerializer: new CopiedSerializer(nodes, marks),
          transformCopied: (slice, view) => {
            const { content, openStart, openEnd } = addTable(slice, view);
            return new Slice(
              Fragment.from(content.content.map((node) => keepLinesTight(node))),
              openStart,
              openEnd,
            );
          },
        },
      }),
    ];
  },
});
