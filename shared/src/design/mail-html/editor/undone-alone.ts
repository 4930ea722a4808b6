import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

const endStep = (view: EditorView): false => {
  view.dispatch(closeHistory(view.state.tr));
  return false;
};

/** What is cut, pasted or moved is undone by itself: the engine takes what was typed half a second before or after it along. */
export const UndoneAlone = Extension.create({
  name: 'undoneAlone',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { handleDOMEvents: { cut: endStep, paste: endStep, drop: endStep } } }),
  ],
  onTransaction({ editor, transaction }) {
    if (/^(?:cut|paste|drop)$/.test(String(transaction.getMeta('uiEvent')))) endStep(editor.view);
  },
});
