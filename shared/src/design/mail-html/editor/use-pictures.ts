import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { useMemo, useRef } from 'react';
import { isTyping } from '@/design/overlay';
import { useLatest } from '@/platform/use-latest';
import { changeClosedText } from './closed-text';
import type { RichTextEditorProps } from './editor-props';
import { containedPicture, countDocImages, RT_IMAGE_NODE_NAME } from './image-node';
import { resolveImageOptions } from './image-options';
import { holdPlace, insertBlock, placeFor } from './insert-block';

/**
 * Pictures are uploaded while the text goes on being written, or after its editor was closed: each finds the place that
 * it was meant for.
 */
export function usePictures(editor: Editor, props: RichTextEditorProps) {
  const { onPickImage, onWarning, imageOptions } = props;
  const latest = useLatest(props);
  const options = useMemo(() => resolveImageOptions(imageOptions), [imageOptions]);
  const sent = useRef(new WeakSet<Node>());

  const insert = async (pasted?: File) => {
    if (options.maxCount !== undefined && countDocImages(editor.getJSON()) >= options.maxCount) {
      onWarning?.(`最多 ${options.maxCount} 张图片`);
      return;
    }
    const release = holdPlace(editor);
    const src = await onPickImage?.(pasted);
    const { place, doc } = release();
    if (!src) return;
    const image = {
      type: RT_IMAGE_NODE_NAME,
      attrs: { src, alt: '', href: '', width: options.defaultWidth },
    };
    if (editor.isDestroyed) {
      const end = doc.content.size;
      changeClosedText(latest.current, doc, place?.to ?? end, ({ commands, state }, isPlaceThere) => {
        const at = place && isPlaceThere ? placeFor(state.doc, place.to, image) : state.doc.content.size;
        commands.insertContentAt(at, image);
      });
      return;
    }
    // The text that has been written since stays whole, and so does what is selected now.
    if (place) {
      const at = placeFor(editor.state.doc, place.to, image);
      editor.commands.insertContentAt(at, image, { updateSelection: false });
      return;
    }
    // The user may write elsewhere by now.
    insertBlock(pasted || isTyping() ? editor.chain() : editor.chain().focus(), image).run();
  };

  const change = async (at: number | undefined, attribute: string, pasted?: File) => {
    if (at === undefined) return;
    const release = holdPlace(editor, { from: at, to: at + 1 });
    const src = await onPickImage?.(pasted);
    const { place, doc } = release();
    if (!(src || pasted) || !place || place.to === place.from) return;
    const write = ({ commands }: Editor) =>
      commands.command(({ tr }) => {
        const isSource = attribute in (tr.doc.nodeAt(place.from)?.attrs ?? {});
        // Undoing takes back the pasting, not the upload.
        if (pasted) tr.setMeta('addToHistory', false);
        if (isSource && src) tr.setNodeAttribute(place.from, attribute, src);
        else if (isSource) tr.delete(place.from, place.to);
        return isSource;
      });
    if (!editor.isDestroyed) write(editor);
    else changeClosedText(latest.current, doc, place.to, (now, isPlaceThere) => isPlaceThere && write(now));
  };

  return {
    options,
    /** Puts one where the user stands: the pasted one, else one that is asked for. */
    insert,
    /** Puts another one into the node at this place; `attribute` holds its source. */
    change,
    /** Those that a pasted text holds in itself are uploaded, as those on the clipboard are, or left out. */
    uploadContained: () =>
      editor.state.doc.descendants((node, at) => {
        const file = containedPicture(node.attrs['src']);
        if (!file || sent.current.has(node)) return;
        sent.current.add(node);
        void change(at, 'src', file).finally(() => sent.current.delete(node));
      }),
  };
}
