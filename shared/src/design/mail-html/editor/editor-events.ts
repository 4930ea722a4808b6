import type { EditorProps, EditorView } from '@tiptap/pm/view';
import type { ResolvedPos } from '@tiptap/pm/model';
import { NodeSelection, Selection, TextSelection } from '@tiptap/pm/state';
import { CellSelection } from '@tiptap/pm/tables';
import { setComposingField } from '@/design/controls/input/composition';
import { getTransferredFiles } from '@/platform/files/transferred-files';
import { EMAIL_BASIC_FEATURES, type RichTextEditorProps } from './editor-props';
import { deleteAcrossCells } from './nodes/delete-across-cells';
import { matchLooks, detachCopied } from './pasted/match-text-style';
import { adaptPastedList, parsePastedText } from './pasted/plain-text';

/** Time that the engine needs to process the text after a composition. */
const AFTER_COMPOSITION_MS = 30;

interface Actions {
  /** Reports the text that an input method has composed, for example from Pinyin. */
  reportComposedText(): void;
  /** Called when the engine has processed that text. */
  finishComposition(): void;
  editLink(): void;
  openLink(href: string): void;
  insertImages(files: File[]): void;
}

const isImage = ({ type }: File): boolean => type.startsWith('image/');

/**
 * Deletes several selected blocks as typing a letter does. The browser would join them differently when an input method
 * starts, for example a greeting with the list below, and Enter would often do nothing.
 */
function deleteSelectedBlocks(view: EditorView): boolean {
  const { selection, tr } = view.state;
  const isWithinLine = selection instanceof TextSelection && selection.$from.sameParent(selection.$to);
  if (selection.empty || isWithinLine || selection instanceof NodeSelection) return false;
  if (!deleteAcrossCells(tr)) {
    const { from: end } = tr.insertText('x').selection;
    tr.delete(end - 1, end);
  }
  view.dispatch(tr);
  return true;
}

/**
 * Handlers for keys, paste, drop and clicks. The engine reads them only once, so `latest` provides the current props.
 */
export const editorEvents = (latest: () => RichTextEditorProps, actions: Actions): EditorProps => ({
  clipboardTextParser: (text: string, place: ResolvedPos) =>
    parsePastedText(text, place, latest().contentConverter !== undefined),
  // While dragging, the selection is the source and not the target.
  transformPasted: (slice, { state: { selection }, dragging }) =>
    dragging ? slice : matchLooks(selection.$from, adaptPastedList(detachCopied(slice), selection.$from)),
  // Pasted images are uploaded, as most mail programs do not show embedded ones.
  handlePaste: (_view: unknown, { clipboardData }: ClipboardEvent) => {
    const images = clipboardData ? getTransferredFiles(clipboardData).filter(isImage) : [];
    if (images.length) actions.insertImages(images);
    return images.length > 0;
  },
  handleDrop: (view: EditorView, { dataTransfer, clientX: left, clientY: top }: DragEvent) => {
    const files = dataTransfer ? getTransferredFiles(dataTransfer) : [];
    if (!files.length || view.dragging) return false;
    const position = view.posAtCoords({ left, top });
    const { doc, tr } = view.state;
    if (position) view.dispatch(tr.setSelection(Selection.near(doc.resolve(position.pos))));
    const images = files.filter(isImage);
    if (images.length) actions.insertImages(images);
    // Prevents the browser from opening a file instead of the page.
    return true;
  },
  handleKeyDown: (view: EditorView, event: KeyboardEvent) => {
    if (event.key === 'Enter' && !(view.state.selection instanceof CellSelection)) deleteSelectedBlocks(view);
    const { features = EMAIL_BASIC_FEATURES } = latest();
    if (event.isComposing || event.altKey || event.shiftKey || !(event.ctrlKey || event.metaKey))
      return false;
    if (event.key.toLowerCase() !== 'k' || !features.includes('link')) return false;
    event.preventDefault();
    actions.editLink();
    return true;
  },
  handleDOMEvents: {
    compositionstart: (view: EditorView) => {
      setComposingField(view.dom);
      if (deleteSelectedBlocks(view)) return false;
      const { selection, tr } = view.state;
      const { $from, $to, from, empty } = selection;
      // At the end of a link, the engine would otherwise not remove the first letter of the composition.
      if (!empty && selection instanceof TextSelection)
        view.dispatch(tr.delete(from, $to.pos).ensureMarks($from.marksAcross($to) ?? []));
      return false;
    },
    compositionend: () => {
      setComposingField(null);
      // A press on a button, such as "send", also ends the composition. The text must be reported before the click is
      // handled, but after the engine has read it, which takes one microtask.
      queueMicrotask(() => queueMicrotask(() => actions.reportComposedText()));
      setTimeout(() => actions.finishComposition(), AFTER_COMPOSITION_MS);
      return false;
    },
    click: (view: { editable: boolean }, event: MouseEvent) => {
      const link = (event.target as Element).closest?.('a[href]');
      if (!link) return false;
      event.preventDefault();
      if (!view.editable || event.ctrlKey || event.metaKey) actions.openLink(link.getAttribute('href') ?? '');
      return false;
    },
  },
});
