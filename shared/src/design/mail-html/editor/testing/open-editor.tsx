import type { Editor } from '@tiptap/core';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { vi } from 'vitest';
import type { RichTextEditorProps, WriteStored } from '../editor-props';
import { RichTextEditor } from '../RichTextEditor';

/** Loads the editor. Call it before the tests of a file that shows one. */
export async function loadEditor(): Promise<void> {
  await import('../RichTextEditorSurface');
  // The engine measures text, which jsdom does not support.
  Range.prototype.getClientRects = () => [] as unknown as DOMRectList;
  Range.prototype.getBoundingClientRect = () => new DOMRect();
  document.elementFromPoint = () => null;
}

export async function openEditor(value: string, props: Partial<RichTextEditorProps> = {}) {
  const onChange = vi.fn();
  const onWarning = vi.fn();
  const parent: { setValue?: (next: string) => void } = {};
  function Parent() {
    const [stored, setStored] = useState(value);
    parent.setValue = setStored;
    const change: WriteStored = (next, changed) => {
      onChange(...(changed ? [next, changed] : [next]));
      setStored(next);
    };
    return <RichTextEditor value={stored} onChange={change} onWarning={onWarning} {...props} />;
  }
  render(<Parent />);
  const surface = await screen.findByRole('textbox');
  const { editor } = surface as unknown as { editor: Editor };
  return {
    surface,
    editor,
    onChange,
    onWarning,
    setValue: (next: string) => act(async () => parent.setValue?.(next)),
  };
}

export const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

export const paste = (surface: HTMLElement, content: string, type = 'text/html') =>
  fireEvent.paste(surface, {
    clipboardData: {
      files: [],
      types: [type],
      getData: (asked: string) => (asked === type ? content : ''),
    },
  });

export const PICTURE = '<img src="https://a.io/a.png">';

export const GREY = 'style="color:#333333;font-size:15px"';

/** The position of a text; `offset` counts from its start. */
export function positionOf(editor: Editor, text: string, offset = 0): number {
  let found = -1;
  editor.state.doc.descendants((node, at) => {
    if (node.text === text) found = at + offset;
  });
  return found;
}
