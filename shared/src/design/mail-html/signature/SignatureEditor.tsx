import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { RichTextEditorProps } from '../editor/editor-props';

const Surface = lazyPart(async () => (await import('./SignatureEditorSurface')).default);

/** Edits a stored signature. `onChange` receives the stored form, or '' for an empty signature. */
export function SignatureEditor(props: RichTextEditorProps) {
  return (
    <Suspense fallback={<div style={{ minHeight: (props.minHeight ?? 96) + 41 }} aria-busy />}>
      <Surface {...props} />
    </Suspense>
  );
}
