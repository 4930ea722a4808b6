import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { RichTextEditorProps } from './editor-props';

// Loaded on demand, as the engine is large.
const Surface = lazyPart(async () => (await import('./RichTextEditorSurface')).default);

/** Edits mail HTML, or the format of its `contentConverter`. */
export function RichTextEditor(props: RichTextEditorProps) {
  return (
    <Suspense fallback={<div style={{ minHeight: (props.minHeight ?? 96) + 41 }} aria-busy />}>
      <Surface {...props} />
    </Suspense>
  );
}
