import type { EditorProps, EditorView } from '@tiptap/pm/view';
import type { ResolvedPos } from '@tiptap/pm/model';
import { Selection, TextSelection } from '@tiptap/pm/state';
import { setComposingField } from '@/design/controls/input/composition';
import { filesAlone } from '@/platform/files/files-alone';
import { EMAIL_BASIC_FEATURES, type RichTextEditorProps } from './editor-props';
import { inLookOf } from './pasted/look-of-place';
import { pastedList, pastedText } from './pasted/plain-text';

/** How long the engine takes to settle the text after an input method has finished a word. */
const AFTER_COMPOSITION_MS = 30;

interface Actions {
  reportWord(): void;
  compositionEnded(): void;
  editLink(): void;
  openLink(href: string): void;
  insertImage(file: File): void;
}

/**
 * What the editor makes of keys, pastes, drops and presses. The engine takes it once; `latest` tells the inputs by
 * then.
 */
export const editorEvents = (latest: () => RichTextEditorProps, actions: Actions): EditorProps => ({
  clipboardTextParser: (text: string, place: ResolvedPos) =>
    pastedText(text, place, latest().contentConverter !== undefined),
  // Of what is dragged the selection tells where it comes from.
  transformPasted: (slice, { state, dragging }) =>
    dragging ? slice : inLookOf(state.selection.$from, pastedList(slice, state.selection.$from)),
  // In the mail itself most programs of its readers would not show a picture: it is uploaded.
  handlePaste: (_view: unknown, { clipboardData }: ClipboardEvent) => {
    const [file] = clipboardData ? filesAlone(clipboardData) : [];
    if (!file?.type.startsWith('image/')) return false;
    actions.insertImage(file);
    return true;
  },
  handleDrop: (view: EditorView, { dataTransfer, clientX: left, clientY: top }: DragEvent) => {
    const [file] = dataTransfer ? filesAlone(dataTransfer) : [];
    if (!file || view.dragging) return false;
    const place = view.posAtCoords({ left, top });
    const { doc, tr } = view.state;
    if (place) view.dispatch(tr.setSelection(Selection.near(doc.resolve(place.pos))));
    if (file.type.startsWith('image/')) actions.insertImage(file);
    // Otherwise a browser opens the file in place of the page.
    return true;
  },
  handleKeyDown: (_view: unknown, event: KeyboardEvent) => {
    const { features: shown = EMAIL_BASIC_FEATURES } = latest();
    if (event.isComposing || event.altKey || event.shiftKey || !(event.ctrlKey || event.metaKey))
      return false;
    if (event.key.toLowerCase() !== 'k' || !shown.includes('link')) return false;
    event.preventDefault();
    actions.editLink();
    return true;
  },
  handleDOMEvents: {
    compositionstart: (view: EditorView) => {
      setComposingField(view.dom);
      const { selection, tr } = view.state;
      const { $from, $to, from, empty } = selection;
      if (!$from.sameParent($to)) {
        // The browser would join the blocks in its own way, and make a greeting an item of the list below it. A letter
        // that is
        // typed over them leaves the first one.
        const { from: end } = tr.insertText('x').selection;
        view.dispatch(tr.delete(end - 1, end));
      } else if (!empty && selection instanceof TextSelection) {
        // At the end of a link the engine would keep the first letter that the input method puts in place of the text.
        view.dispatch(tr.delete(from, $to.pos).ensureMarks($from.marksAcross($to) ?? []));
      }
      return false;
    },
    compositionend: () => {
      setComposingField(null);
      // A press beside the text ends the word, too, and may send the mail: its last word is told before that, as soon
      // as the engine has read it, which takes one microtask.
      queueMicrotask(() => queueMicrotask(() => actions.reportWord()));
      setTimeout(() => actions.compositionEnded(), AFTER_COMPOSITION_MS);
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
