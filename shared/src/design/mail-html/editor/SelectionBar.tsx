import type { Editor } from '@tiptap/core';
import { NodeSelection, type EditorState } from '@tiptap/pm/state';
import { useEditorState } from '@tiptap/react';
import { useLayoutEffect, useState, type CSSProperties } from 'react';
import { useRichTextEditor } from './editor-context';
import { NodeBar, NodeButton } from './NodeBar';

type Target = { start: number; size: number; kind: 'picture' | 'table' } | null;

/** The selected inline image, or the data table that contains the caret; null for layout tables. */
function findTarget({ selection }: EditorState): Target {
  const { $from, from } = selection;
  if (selection instanceof NodeSelection && selection.node.type.name === 'picture')
    return { start: from, size: 1, kind: 'picture' };
  for (let depth = $from.depth; depth > 0; depth -= 1) {
    const table = $from.node(depth);
    if (table.type.name !== 'table') continue;
    const hasColumns = table.children.filter((row) => row.childCount > 1).length > 1;
    return hasColumns ? { start: $from.before(depth), size: table.nodeSize, kind: 'table' } : null;
  }
  return null;
}

const BAR = { width: 80, height: 30 };

/** Positions the bar on a large image or below a small one, and beside a narrow table or above a wide one. */
function getPosition(box: DOMRect, scroller: Element, isPicture: boolean): CSSProperties {
  const viewport = scroller.getBoundingClientRect();
  const [top, left] = [box.top - viewport.top + scroller.scrollTop, box.left - viewport.left];
  if (isPicture)
    return { top: top + box.height - (box.height > 2 * BAR.height ? BAR.height : 0), left: left + 4 };
  const isNarrow = viewport.right - box.right > BAR.width;
  return isNarrow
    ? { top, left: left + box.width + 6 }
    : { top: Math.max(0, top - BAR.height), right: viewport.right - box.right };
}

/** Floating buttons for inline images and tables; buttons inside the text would change the layout of the mail. */
export function SelectionBar({ editor }: { editor: Editor }) {
  const { changeImage } = useRichTextEditor();
  const target = useEditorState({ editor, selector: ({ editor: { state } }) => findTarget(state) });
  const [position, setPosition] = useState<CSSProperties>();
  useLayoutEffect(() => {
    // The editor may be destroyed while the page is suspended.
    const node = target && !editor.isDestroyed ? editor.view.nodeDOM(target.start) : null;
    const scroller = node instanceof HTMLElement && node.closest('.rich-text-editor-scroller');
    if (!scroller) return setPosition(undefined);
    setPosition(getPosition(node.getBoundingClientRect(), scroller, target?.kind === 'picture'));
  }, [editor, target]);
  if (!target || !position) return null;

  const remove = () => {
    const { start, size } = target;
    editor
      .chain()
      .deleteRange({ from: start, to: start + size })
      .focus()
      .run();
  };
  return (
    <div className="rt-selection-bar" style={position}>
      <NodeBar>
        {target.kind === 'picture' && changeImage ? (
          <NodeButton onPress={() => changeImage(target.start, 'src')}>换图</NodeButton>
        ) : null}
        <NodeButton danger onPress={remove}>
          {target.kind === 'picture' ? '删除' : '删除表格'}
        </NodeButton>
      </NodeBar>
    </div>
  );
}
