import type { AnyExtension, JSONContent } from '@tiptap/core';
import type { ComponentType } from 'react';
import type { RichTextImageOptions } from './image-options';

export const EMAIL_BASIC_FEATURES = [
  'bold',
  'italic',
  'underline',
  'strike',
  'heading',
  'bulletList',
  'orderedList',
  'blockquote',
  'codeBlock',
  'horizontalRule',
  'link',
  'image',
  'clearFormat',
  'undo',
  'redo',
] as const;
export type RichTextFeature = (typeof EMAIL_BASIC_FEATURES)[number];

/** Reads and writes a stored form other than HTML. */
interface RichTextContentConverter {
  toDoc: (stored: string) => JSONContent;
  fromDoc: (doc: JSONContent) => { html: string; warnings: string[] };
}

export interface RichTextInsertAction {
  key: string;
  label: string;
  icon: ComponentType<{ size?: number | string }>;
  node: () => JSONContent;
}

/** Uploads the pasted image, or asks the user to choose one, and returns its source. */
export type PickImage = (pasted?: File) => Promise<string | null | undefined>;

export type ChangeStored = (stored: string) => string;
/**
 * `applyChange` is given when an image was uploaded after the editor was closed: it inserts the image into the current
 * text, which may have been edited since.
 */
export type WriteStored = (stored: string, applyChange?: ChangeStored) => void;

export interface RichTextEditorProps {
  /** The stored content: HTML, or the converter's form. */
  value: string;
  onChange?: WriteStored;
  placeholder?: string;
  readOnly?: boolean;
  disabled?: boolean;
  autoFocus?: boolean;
  /** Pixels. */
  minHeight?: number | undefined;
  maxHeight?: number | undefined;
  features?: readonly RichTextFeature[];
  /** false skips the second pass of the sanitizer. */
  sanitize?: boolean;
  frameless?: boolean;
  hasError?: boolean;
  contentConverter?: RichTextContentConverter;
  extraExtensions?: readonly AnyExtension[];
  extraInsertActions?: readonly RichTextInsertAction[];
  /** If absent, images cannot be inserted. */
  onPickImage?: PickImage | undefined;
  /** Asks for the link of an image; by default the editor shows its own dialog. */
  onEditHref?: ((href: string) => Promise<string | null | undefined>) | undefined;
  resolveImageSrc?: (src: string) => string;
  imageOptions?: RichTextImageOptions;
  onWarning?: ((warning: string) => void) | undefined;
  /** The accessible name of the text. */
  editorLabel?: string;
  onFocus?: (() => void) | undefined;
  onBlur?: (() => void) | undefined;
  debugId?: string | undefined;
}
