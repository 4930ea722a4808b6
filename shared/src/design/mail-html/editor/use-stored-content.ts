import { createDocument, type Editor, type JSONContent } from '@tiptap/core';
import { EditorState } from '@tiptap/pm/state';
import { useEffect, useState } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { RichTextEditorProps } from './editor-props';
import { storedContent } from './stored-content';

type StoredProps = Pick<
  RichTextEditorProps,
  'value' | 'onChange' | 'onWarning' | 'contentConverter' | 'sanitize'
>;

const MOST_UNDERWAY = 20;

/** Another document altogether: undoing must not bring back the one before. */
function replaceDocument(editor: Editor, content: JSONContent): void {
  const { schema, plugins } = editor.state;
  editor.view.updateState(EditorState.create({ doc: createDocument(content, schema), plugins }));
  editor.view.dispatch(editor.state.tr.setMeta('preventUpdate', true));
}

/** One engine's document and the owner's stored text. */
function createSync(editor: Editor, props: () => StoredProps) {
  /** What the engine was given last and what it would store for it; neither counts as a change. */
  let known: { value: string; html: string } | null = null;
  /** Reported and not given back yet. An owner that is behind gives back older ones; they undo nothing. */
  let underway: string[] = [];
  let lastWarning = '';
  /** Half-written syllables are in the document while an input method is at work; they are not what was typed. */
  let hasOpenWord = false;

  /** Takes what the owner stores by now. */
  function follow(): void {
    if (editor.isDestroyed || editor.view.composing) return;
    const { read, write, normalized } = storedContent(props());
    const { value } = props();
    known ??= { value, html: write(editor).html };
    const echo = underway.indexOf(value);
    underway = underway.slice(echo + 1);
    if (echo >= 0 || value === known.value) return;
    underway = [];
    if (normalized(value) !== write(editor).html) replaceDocument(editor, read(value, editor.schema));
    known = { value, html: write(editor).html };
  }
  /** After a change of the document. */
  function report(): void {
    if (editor.isDestroyed) return;
    hasOpenWord = editor.view.composing;
    if (hasOpenWord) return;
    const { onWarning, onChange } = props();
    const { html, warnings } = storedContent(props()).write(editor);
    const warning = warnings[0] ?? '';
    if (warning && warning !== lastWarning) onWarning?.(warning);
    lastWarning = warning;
    if (html === (known?.html ?? '')) return;
    known = { value: html, html };
    underway = [...underway, html].slice(-MOST_UNDERWAY);
    onChange?.(html);
  }
  return {
    editor,
    follow,
    report,
    /** An input method has finished a word. */
    reportWord: () => {
      if (hasOpenWord) report();
    },
    /** The engine has settled that, too. */
    compositionEnded: () => (hasOpenWord ? report() : follow()),
  };
}

/** Keeps the document and the owner's stored text in step; gives what to call when the document changes. */
export function useStoredContent(editor: Editor, props: StoredProps) {
  const latest = useLatest(props);
  const [sync, setSync] = useState(() => createSync(editor, () => latest.current));
  if (sync.editor !== editor) setSync(createSync(editor, () => latest.current));
  useEffect(() => sync.follow(), [sync, props.value]);
  return sync;
}
