import { lazy, Suspense } from 'react';
import type { RichTextEditorProps } from '../editor/editor-props';

const Surface = lazy(() => import('./SignatureEditorSurface'));

/** Edits a stored signature; `onChange` gets the stored form, empty for an empty signature. */
export function SignatureEditor(props: RichTextEditorProps) {
  return (
    <Suspense fallback={<div style={{ minHeight: (props.minHeight ?? 96) + 41 }} aria-busy />}>
      <Surface {...props} />
    </Suspense>
  );
}
