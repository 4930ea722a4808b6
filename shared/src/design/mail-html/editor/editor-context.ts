import { createContext, useContext } from 'react';
import { resolveStoredImageSrc } from '../signature/stored-image';
import type { RichTextEditorProps } from './editor-props';
import { resolveImageOptions, type ResolvedImageOptions } from './image-options';

/** Editor settings and functions for node views. */
interface RichTextEditorContextValue extends Pick<RichTextEditorProps, 'onEditHref' | 'onWarning'> {
  readOnly: boolean;
  /** Asks for another image for the node at a position; `attribute` contains its source. */
  changeImage?: ((position: number | undefined, attribute: string) => Promise<void>) | undefined;
  resolveImageSrc: (src: string) => string;
  imageOptions: ResolvedImageOptions;
}

export const RichTextEditorContext = createContext<RichTextEditorContextValue>({
  readOnly: false,
  resolveImageSrc: resolveStoredImageSrc,
  imageOptions: resolveImageOptions(),
});
export const useRichTextEditor = (): RichTextEditorContextValue => useContext(RichTextEditorContext);
