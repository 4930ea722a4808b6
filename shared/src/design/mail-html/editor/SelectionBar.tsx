import type { Editor } from '@tiptap/core';
import { NodeSelection, type EditorState } from '@tiptap/pm/state';
import { useEditorState } from '@tiptap/react';
import { useLayoutEffect, useState, type CSSProperties } from 'react';
import { useRichTextEditor } from './editor-context';
import { NodeBar, NodeButton } from './NodeBar';

type Target = { at: number; size: number; kind: 'picture' | 'table' } | null;

/** The selected picture of a text or cell, else the list of prices or the like that is written in. */
function targetOf({ selection }: EditorState): Target {
  const { $from, from } = selection;
  if (selection instanceof NodeSelection && selection.node.type.name === 'picture')
    return { at: from, size: 1, kind: 'picture' };
  for (let depth = $from.depth; depth > 0; depth -= 1) {
    const table = $from.node(depth);
    if (table.type.name !== 'table') continue;
    const hasColumns = table.children.filter((row) => row.childCount > 1).length > 1;
    return hasColumns ? { at: $from.before(depth), size: table.nodeSize, kind: 'table' } : null;
  }
  return null;
}

const BAR = { width: 80, height: 30 };

/** On a large picture, below a small one; beside a narrow table, above a wide one. */
function placeAt(box: DOMRect, scroller: Element, isPicture: boolean): CSSProperties {
  const around = scroller.getBoundingClientRect();
  const [top, left] = [box.top - around.top + scroller.scrollTop, box.left - around.left];
  if (isPicture)
    return { top: top + box.height - (box.height > 2 * BAR.height ? BAR.height : 0), left: left + 4 };
  const isNarrow = around.right - box.right > BAR.width;
  return isNarrow
    ? { top, left: left + box.width + 6 }
    : { top: Math.max(0, top - BAR.height), right: around.right - box.right };
}

/** Buttons for what has none beside it, as these would move the mail's own layout. They float over it. */
export function SelectionBar({ editor }: { editor: Editor }) {
  const { changeImage } = useRichTextEditor();
  const target = useEditorState({ editor, selector: ({ editor: { state } }) => targetOf(state) });
  const [place, setPlace] = useState<CSSProperties>();
  useLayoutEffect(() => {
    // While the page waits for something else, the text is not there.
    const node = target && !editor.isDestroyed ? editor.view.nodeDOM(target.at) : null;
    const scroller = node instanceof HTMLElement && node.closest('.rich-text-editor-scroller');
    if (!scroller) return setPlace(undefined);
    setPlace(placeAt(node.getBoundingClientRect(), scroller, target?.kind === 'picture'));
  }, [editor, target]);
  if (!target || !place) return null;

  const remove = () => {
    const { at, size } = target;
    editor
      .chain()
      .deleteRange({ from: at, to: at + size })
      .focus()
      .run();
  };
  return (
    <div className="rt-selection-bar" style={place}>
      <NodeBar>
        {target.kind === 'picture' && changeImage ? (
          <NodeButton onPress={() => changeImage(target.at, 'src')}>换图</NodeButton>
        ) : null}
        <NodeButton danger onPress={remove}>
          {target.kind === 'picture' ? '删除' : '删除表格'}
        </NodeButton>
      </NodeBar>
    </div>
  );
}
