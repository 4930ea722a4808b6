import { createDocument, type Editor, type JSONContent } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { EditorState } from '@tiptap/pm/state';
import { useEffect, useState } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { RichTextEditorProps } from './editor-props';
import { storedContent } from './stored-content';

type StoredProps = Pick<
  RichTextEditorProps,
  'value' | 'onChange' | 'onWarning' | 'contentConverter' | 'sanitize'
>;

const MAX_REPORTED = 20;

/**
 * Replaces the document and resets the undo history, as undo must not restore the previous document. With `keepsHistory`
 * the change is an undo step instead.
 */
function replaceDocument(editor: Editor, content: JSONContent, keepsHistory: boolean): void {
  const { schema, plugins, tr, doc } = editor.state;
  const next = createDocument(content, schema);
  if (!keepsHistory) editor.view.updateState(EditorState.create({ doc: next, plugins }));
  const change = keepsHistory
    ? closeHistory(tr.replaceWith(0, doc.content.size, next.content))
    : editor.state.tr;
  editor.view.dispatch(change.setMeta('preventUpdate', true));
}

/** Synchronizes the document of an engine with the stored text of the caller. */
function createSync(editor: Editor, props: () => StoredProps) {
  /** The last value from or for the caller, and the HTML that the engine stores for it; neither counts as a change. */
  let current: { value: string; html: string } | null = null;
  /** The last value from the caller. Reported as it was once the user has changed everything back. */
  let original: { value: string; html: string } | null = null;
  /** Reported texts that `value` has not caught up with yet. If one of them arrives, it must not replace newer text. */
  let reported: string[] = [];
  let lastWarning = '';
  /** Whether the document contains text that an input method is still composing; it is not reported yet. */
  let hasUnreportedText = false;

  /** Applies a new `value` of the caller. */
  function applyValue(): void {
    if (editor.isDestroyed || editor.view.composing) return;
    const { read, write, normalized } = storedContent(props());
    const { value } = props();
    current ??= original = { value, html: write(editor).html };
    const reportedIndex = reported.indexOf(value);
    reported = reported.slice(reportedIndex + 1);
    if (reportedIndex >= 0 || value === current.value) return;
    reported = [];
    // In these forms the client writes texts for the user, possibly over typed ones.
    const keepsHistory =
      current.value !== original?.value && editor.view.dom.closest('[data-undo-fills]') !== null;
    if (normalized(value) !== write(editor).html)
      replaceDocument(editor, read(value, editor.schema), keepsHistory);
    current = original = { value, html: write(editor).html };
  }
  /** Reports the text after a change of the document. */
  function report(): void {
    if (editor.isDestroyed) return;
    hasUnreportedText = editor.view.composing;
    if (hasUnreportedText) return;
    const { onWarning, onChange } = props();
    const { html, warnings } = storedContent(props()).write(editor);
    const warning = warnings[0] ?? '';
    if (warning && warning !== lastWarning) onWarning?.(warning);
    lastWarning = warning;
    if (html === (current?.html ?? '')) return;
    const value = html === original?.html ? original.value : html;
    current = { value, html };
    reported = [...reported, value].slice(-MAX_REPORTED);
    onChange?.(value);
  }
  return {
    editor,
    applyValue,
    report,
    /** Call when an input method has composed a text. */
    reportComposedText: () => {
      if (hasUnreportedText) report();
    },
    /** Call when the engine has processed that text. Applies a `value` that arrived during the composition. */
    finishComposition: () => (hasUnreportedText ? report() : applyValue()),
  };
}

/** Keeps the document and the stored text in sync; returns the functions to call when the document changes. */
export function useStoredContent(editor: Editor, props: StoredProps) {
  const latest = useLatest(props);
  const [sync, setSync] = useState(() => createSync(editor, () => latest.current));
  if (sync.editor !== editor) setSync(createSync(editor, () => latest.current));
  useEffect(() => sync.applyValue(), [sync, props.value]);
  return sync;
}
