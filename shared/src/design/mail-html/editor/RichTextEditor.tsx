import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { RichTextEditorProps } from './editor-props';

// The engine is large and only needed where somebody writes.
const Surface = lazyPart(async () => (await import('./RichTextEditorSurface')).default);

/** Edits mail text, or whatever its `contentConverter` reads and writes. */
export function RichTextEditor(props: RichTextEditorProps) {
  return (
    <Suspense fallback={<div style={{ minHeight: (props.minHeight ?? 96) + 41 }} aria-busy />}>
      <Surface {...props} />
    </Suspense>
  );
}
