import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { useMemo, useRef } from 'react';
import { isTyping } from '@/design/overlay';
import { useLatest } from '@/platform/use-latest';
import { updateClosedText } from './update-closed-text';
import type { RichTextEditorProps } from './editor-props';
import { decodeInlineImage, countDocImages, RT_IMAGE_NODE_NAME } from './image-node';
import { resolveImageOptions } from './image-options';
import { findInsertPosition, insertBlock } from './insert-block';
import { MAX_INVISIBLE_SIZE } from './pasted/hidden-content';
import { trackPosition } from './track-position';

const contains = (parent: Node, node: Node): boolean =>
  parent === node || parent.children.some((child) => contains(child, node));

/**
 * Uploads and inserts images. The user can edit the text or close the editor during an upload; the image is still
 * inserted at its original position.
 */
export function usePictures(editor: Editor, props: RichTextEditorProps) {
  const { onPickImage, onWarning, imageOptions } = props;
  const latest = useLatest(props);
  const options = useMemo(() => resolveImageOptions(imageOptions), [imageOptions]);
  /** Nodes whose embedded image is being uploaded. */
  const uploading = useRef(new WeakSet<Node>());
  /** Pasted images; redoing a paste inserts the same nodes again. */
  const pastedNodes = useRef(new WeakSet<Node>());

  const insert = async (pasted?: readonly File[]) => {
    const files = pasted ?? [undefined];
    if (
      options.maxCount !== undefined &&
      countDocImages(editor.getJSON()) + files.length > options.maxCount
    ) {
      onWarning?.(`最多 ${options.maxCount} 张图片`);
      return;
    }
    const stopTracking = trackPosition(editor);
    const sources = await Promise.all(files.map(async (file) => onPickImage?.(file)));
    const { position, doc } = stopTracking();
    const images = sources.filter(Boolean).map((src) => ({
      type: RT_IMAGE_NODE_NAME,
      attrs: { src, alt: '', href: '', width: options.defaultWidth },
    }));
    const [image] = images;
    if (!image) return;
    if (editor.isDestroyed) {
      const end = doc.content.size;
      updateClosedText(latest.current, doc, position?.to ?? end, ({ commands, state }, isPositionValid) => {
        const target =
          position && isPositionValid
            ? findInsertPosition(state.doc, position.to, image)
            : state.doc.content.size;
        commands.insertContentAt(target, images);
      });
      return;
    }
    // Keeps the current selection and the text written since.
    if (position) {
      const target = findInsertPosition(editor.state.doc, position.to, image);
      editor.commands.insertContentAt(target, images, { updateSelection: false });
      return;
    }
    // Does not take the focus if the user is typing in another field.
    const keepsFocus = pasted !== undefined || isTyping();
    for (const each of images) insertBlock(keepsFocus ? editor.chain() : editor.chain().focus(), each).run();
  };

  const change = async (start: number | undefined, attribute: string, pasted?: File) => {
    if (start === undefined) return;
    const stopTracking = trackPosition(editor, { from: start, to: start + 1 });
    const src = await onPickImage?.(pasted);
    const { position, doc } = stopTracking();
    if (!(src || pasted) || !position || position.to === position.from) return;
    const write = ({ commands }: Editor) =>
      commands.command(({ tr }) => {
        const isSource = attribute in (tr.doc.nodeAt(position.from)?.attrs ?? {});
        // Undo reverts the paste, not the upload.
        if (pasted) tr.setMeta('addToHistory', false);
        if (isSource && src) tr.setNodeAttribute(position.from, attribute, src);
        else if (isSource) tr.delete(position.from, position.to);
        return isSource;
      });
    if (!editor.isDestroyed) write(editor);
    else
      updateClosedText(
        latest.current,
        doc,
        position.to,
        (current, isPositionValid) => isPositionValid && write(current),
      );
  };

  return {
    options,
    /** Inserts the pasted images, or one that the user chooses, at the selection. */
    insert,
    /** Replaces the image of the node at a position; `attribute` contains its source. */
    change,
    /** Uploads images embedded in pasted text; removes them if that fails. Those of the stored mail stay as they are. */
    uploadPastedImages: (transaction: Transaction) =>
      editor.state.doc.descendants((node, position) => {
        if (!node.attrs['src'] || uploading.current.has(node)) return;
        if (transaction.getMeta('uiEvent') && !contains(transaction.before, node))
          pastedNodes.current.add(node);
        const file = decodeInlineImage(node.attrs['src']);
        if (!file || !pastedNodes.current.has(node)) return;
        uploading.current.add(node);
        void change(position, 'src', file).finally(() => uploading.current.delete(node));
      }),
    /** Removes a pasted image that turns out to be invisible; often only the loaded image tells its size. */
    removeIfInvisible({ target }: { target: EventTarget }) {
      if (!(target instanceof HTMLImageElement)) return;
      // Not the shown size: a single point can be stretched.
      if (Math.max(target.naturalWidth, target.naturalHeight) > MAX_INVISIBLE_SIZE) return;
      const from = editor.view.posAtDOM(target, 0);
      const node = editor.state.doc.nodeAt(from);
      if (!node || !pastedNodes.current.has(node)) return;
      editor.view.dispatch(editor.state.tr.delete(from, from + node.nodeSize).setMeta('addToHistory', false));
    },
  };
}
