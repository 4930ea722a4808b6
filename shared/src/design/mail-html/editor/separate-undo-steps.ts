import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

/** Ends the current undo step; the next change starts a new one. */
const endStep = (view: EditorView): false => {
  view.dispatch(closeHistory(view.state.tr));
  return false;
};

/** Makes cut, paste and drop separate undo steps; the engine would merge them with text typed within half a second. */
export const SeparateUndoSteps = Extension.create({
  name: 'separateUndoSteps',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { handleDOMEvents: { cut: endStep, paste: endStep, drop: endStep } } }),
  ],
  onTransaction({ editor, transaction }) {
    if (/^(?:cut|paste|drop)$/.test(String(transaction.getMeta('uiEvent')))) endStep(editor.view);
  },
});
