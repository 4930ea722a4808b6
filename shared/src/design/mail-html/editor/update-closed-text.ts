import { Editor, getSchema } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { buildExtensions } from './build-extensions';
import type { RichTextEditorProps } from './editor-props';
import { storedContent } from './stored-content';

/**
 * Applies a change after the editor was closed. `onChange` receives the changed text, and a function that applies the
 * change to the current text, which may have been edited since.
 *
 * @param doc the document when the editor was closed
 * @param position the text before this position must be unchanged for the position to be valid
 */
export function updateClosedText(
  props: RichTextEditorProps,
  doc: Node,
  position: number,
  change: (editor: Editor, isPositionValid: boolean) => void,
): void {
  const textBefore = (node: Node) => node.textBetween(0, Math.min(position, node.content.size), '\n', '\n');
  const applyChange = (stored: string): string => {
    const { read, write } = storedContent(props);
    const extensions = buildExtensions(props);
    const editor = new Editor({ element: null, extensions, content: read(stored, getSchema(extensions)) });
    change(editor, textBefore(editor.state.doc) === textBefore(doc));
    const { html } = write(editor);
    editor.destroy();
    return html;
  };
  props.onChange?.(applyChange(props.value), applyChange);
}
