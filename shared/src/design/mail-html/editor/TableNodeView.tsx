import { NodeViewWrapper, type NodeViewProps } from '@tiptap/react';
import { closeHistory } from '@tiptap/pm/history';
import { Selection } from '@tiptap/pm/state';
import {
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ClipboardEvent,
  type KeyboardEvent,
  type SyntheticEvent,
} from 'react';
import { isComposing } from '@/design/controls/input/composition';
import { classes } from '@/design/controls/style';
import { sanitizeEmailHtml } from '../sanitize';
import { WebRichTextViewer } from '../viewer';
import { useRichTextEditor } from './editor-context';
import { cellsOf, frameOf, readTable, withCell } from './kept-tables';
import { NodeBar, RemoveButton } from './NodeBar';

/** The cell that is written in. The table stands in a shadow root, which hides it from `event.target`. */
export const cellOf = (event: Event): HTMLElement | null => {
  const [target] = event.composedPath();
  return target instanceof Element && target.getRootNode() instanceof ShadowRoot
    ? target.closest<HTMLElement>('[contenteditable="true"]')
    : null;
};

/** The words alone: a cell has its own look. */
const pasteWords = (event: ClipboardEvent) => {
  if (!cellOf(event.nativeEvent)) return;
  event.preventDefault();
  const lines = event.clipboardData
    .getData('text/plain')
    .replace(/\r?\n$/, '')
    .split(/\r?\n/);
  for (const [index, line] of lines.entries()) {
    if (index > 0) document.execCommand('insertLineBreak');
    document.execCommand('insertText', false, line.replaceAll('\t', ' '));
  }
};

/** A press on what is selected would leave the selection there, and what is typed next would replace it. */
const pressCell = ({ nativeEvent }: SyntheticEvent) => {
  if (cellOf(nativeEvent)?.matches(':not(:focus)')) getSelection()?.removeAllRanges();
};

/** A table as the reader of the mail will see it. The words of its cells can be typed over. */
export function TableNodeView(view: NodeViewProps) {
  const { editor, getPos } = view;
  const { readOnly, resolveImageSrc } = useRichTextEditor();
  const box = useRef<HTMLDivElement>(null);
  const written = useRef<HTMLElement>(null);
  const html = view.node.attrs['html'] as string;
  const frame = useMemo(() => frameOf(html), [html]);
  /** Only another table is drawn anew: the cell that is written in would lose its caret. */
  const [drawn, setDrawn] = useState({ frame, html });
  if (drawn.frame !== frame) setDrawn({ frame, html });

  const cells = () => cellsOf(box.current?.firstElementChild?.shadowRoot);
  useLayoutEffect(() => {
    const contents = cellsOf(readTable(html)).map((cell) => cell.innerHTML);
    for (const [index, cell] of cells().entries()) {
      const content = contents[index] ?? '';
      // What was typed stands there already, what was undone does not.
      if (cell.innerHTML !== content) {
        cell.innerHTML = sanitizeEmailHtml(content);
        if (cell.matches(':focus')) getSelection()?.collapse(cell, cell.childNodes.length);
      }
      if (readOnly) cell.removeAttribute('contenteditable');
      else cell.setAttribute('contenteditable', 'true');
    }
  }, [html, drawn, readOnly]);

  /** What the toolbar inserts comes below the table, not where something was written before. */
  const writeBelow = ({ nativeEvent }: SyntheticEvent) => {
    const at = getPos();
    if (at === undefined || !cellOf(nativeEvent)) return;
    const { doc, tr } = editor.state;
    const end = doc.resolve(at + view.node.nodeSize);
    const place = Selection.findFrom(end, 1, true) ?? Selection.findFrom(end, -1, true);
    if (place) editor.view.dispatch(tr.setSelection(place));
  };
  const keep = ({ nativeEvent }: SyntheticEvent) => {
    const cell = cellOf(nativeEvent);
    const at = getPos();
    // Half-written syllables of an input method are not what was typed.
    if (!cell || at === undefined || (nativeEvent as InputEvent).isComposing) return;
    // What is typed in two cells is undone one by one.
    if (cell !== written.current) editor.view.dispatch(closeHistory(editor.state.tr));
    written.current = cell;
    // The view is drawn a moment after the text has changed.
    const known = editor.state.doc.nodeAt(at)?.attrs['html'] as string;
    view.updateAttributes({ html: withCell(known, cells().indexOf(cell), cell.innerHTML) });
  };
  const pressKey = (event: KeyboardEvent) => {
    const cell = cellOf(event.nativeEvent);
    if (!cell || isComposing(event)) return;
    if (event.key === 'Enter' && !event.ctrlKey && !event.metaKey) {
      event.preventDefault();
      document.execCommand('insertLineBreak');
    } else if ((event.ctrlKey || event.metaKey) && /^[zy]$/i.test(event.key)) {
      // The browser would undo within the cell only.
      event.preventDefault();
      editor.view.someProp('handleKeyDown', (handle) => handle(editor.view, event.nativeEvent));
      if (!cell.isConnected) editor.commands.focus();
    }
  };

  return (
    <NodeViewWrapper
      className={classes('rt-node', view.selected && 'rt-node-selected')}
      data-rich-text-table="1"
      data-drag-handle=""
      contentEditable={false}
    >
      {/* It only hears what happens in its cells, which are fields. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
      <div
        ref={box}
        className="rt-table"
        onMouseDown={pressCell}
        onFocus={writeBelow}
        onInput={keep}
        onCompositionEnd={keep}
        onKeyDown={pressKey}
        onPaste={pasteWords}
      >
        <WebRichTextViewer value={drawn.html} resolveImageSrc={resolveImageSrc} />
      </div>
      {readOnly ? null : (
        <NodeBar>
          <RemoveButton view={view}>删除</RemoveButton>
        </NodeBar>
      )}
    </NodeViewWrapper>
  );
}
