import { createDocument, type Editor, type JSONContent } from '@tiptap/core';
import { EditorState } from '@tiptap/pm/state';
import { useCallback, useEffect, useRef } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { RichTextEditorProps } from './editor-props';
import { storedContent } from './stored-content';

type StoredProps = Pick<
  RichTextEditorProps,
  'value' | 'onChange' | 'onWarning' | 'contentConverter' | 'sanitize'
>;

const MOST_UNDERWAY = 20;

/** Another document altogether: undoing must not bring back the one before. */
function replaceDocument(editor: Editor, content: JSONContent | string): void {
  const { schema, plugins } = editor.state;
  editor.view.updateState(EditorState.create({ doc: createDocument(content, schema), plugins }));
  editor.view.dispatch(editor.state.tr.setMeta('preventUpdate', true));
}

/**
 * Keeps the document and the owner's stored text in step. Returns what to call after a change of the document, when an
 * input method has finished a word, and once the engine has settled that.
 */
export function useStoredContent(editor: Editor | null, props: StoredProps) {
  const { value } = props;
  const latest = useLatest(props);
  /** What the editor was given last and what it would store for it; neither counts as a change. */
  const known = useRef<{ editor: Editor | null; value: string; html: string }>({
    editor: null,
    value: '',
    html: '',
  });
  /** Reported and not given back yet. An owner that is behind gives back older ones; they undo nothing. */
  const underway = useRef<string[]>([]);
  const lastWarning = useRef('');
  const changed = useRef(false);

  const follow = useCallback(() => {
    if (!editor || editor.isDestroyed || editor.view.composing) return;
    const { read, write, normalized } = storedContent(latest.current);
    const given = latest.current.value;
    if (known.current.editor !== editor) known.current = { editor, value: given, html: write(editor).html };
    const echo = underway.current.indexOf(given);
    underway.current.splice(0, echo + 1);
    if (echo >= 0 || given === known.current.value) return;
    underway.current = [];
    if (normalized(given) !== write(editor).html) replaceDocument(editor, read(given));
    known.current = { editor, value: given, html: write(editor).html };
  }, [editor, latest]);
  useEffect(follow, [follow, value]);

  const report = useCallback(() => {
    if (!editor || editor.isDestroyed) return;
    // Half-written syllables are in the document while an input method is at work; they are not what was typed.
    if (editor.view.composing) {
      changed.current = true;
      return;
    }
    changed.current = false;
    const { html, warnings } = storedContent(latest.current).write(editor);
    const warning = warnings[0] ?? '';
    if (warning && warning !== lastWarning.current) latest.current.onWarning?.(warning);
    lastWarning.current = warning;
    if (html === known.current.html) return;
    known.current = { editor, value: html, html };
    underway.current = [...underway.current, html].slice(-MOST_UNDERWAY);
    latest.current.onChange?.(html);
  }, [editor, latest]);

  const reportWord = useCallback(() => {
    if (changed.current) report();
  }, [report]);
  const compositionEnded = useCallback(() => {
    if (changed.current) report();
    else follow();
  }, [report, follow]);
  return { report, reportWord, compositionEnded };
}
