import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

/** The next change begins a new undo step. */
const endStep = (view: EditorView): false => {
  view.dispatch(closeHistory(view.state.tr));
  return false;
};

/** Cutting, pasting and dropping are undo steps of their own. The engine would merge them with text typed within half a second. */
export const SeparateUndoSteps = Extension.create({
  name: 'separateUndoSteps',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { handleDOMEvents: { cut: endStep, paste: endStep, drop: endStep } } }),
  ],
  onTransaction({ editor, transaction }) {
    if (/^(?:cut|paste|drop)$/.test(String(transaction.getMeta('uiEvent')))) endStep(editor.view);
  },
});
