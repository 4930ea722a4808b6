import { Editor, getSchema } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { buildExtensions } from './build-extensions';
import type { RichTextEditorProps } from './editor-props';
import { storedContent } from './stored-content';

/**
 * A change to a text whose editor was closed before it could be made. The owner is given the text as it was then, and the way to
 * change the one that stands there by now.
 *
 * @param doc the document when it was closed
 * @param at how far that must be unchanged for the change to find its place
 */
export function changeClosedText(
  props: RichTextEditorProps,
  doc: Node,
  at: number,
  change: (editor: Editor, isPlaceThere: boolean) => void,
): void {
  const begin = (whole: Node) => whole.textBetween(0, Math.min(at, whole.content.size), '\n', '\n');
  const changed = (stored: string): string => {
    const { read, write } = storedContent(props);
    const extensions = buildExtensions(props);
    const editor = new Editor({ element: null, extensions, content: read(stored, getSchema(extensions)) });
    change(editor, begin(editor.state.doc) === begin(doc));
    const { html } = write(editor);
    editor.destroy();
    return html;
  };
  props.onChange?.(changed(props.value), changed);
}
