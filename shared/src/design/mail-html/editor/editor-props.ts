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
export interface RichTextContentConverter {
  toDoc: (stored: string) => JSONContent;
  fromDoc: (doc: JSONContent) => { html: string; warnings: string[] };
}

export interface RichTextInsertAction {
  key: string;
  label: string;
  icon: ComponentType<{ size?: number | string }>;
  node: () => JSONContent;
}

/** Gives the source of a picture: of the one on the clipboard, else of one that the user is asked for. */
export type PickImage = (pasted?: File) => Promise<string | null | undefined>;

export type ChangeStored = (stored: string) => string;
/** `changed` comes with a picture that arrived after the editor was closed: it puts the picture into the text as it is by now. */
export type WriteStored = (stored: string, changed?: ChangeStored) => void;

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
  /** false: only the first pass of the sanitizer. */
  sanitize?: boolean;
  frameless?: boolean;
  hasError?: boolean;
  contentConverter?: RichTextContentConverter;
  extraExtensions?: readonly AnyExtension[];
  extraInsertActions?: readonly RichTextInsertAction[];
  /** Without it no picture can be inserted. */
  onPickImage?: PickImage | undefined;
  /** Asks for the link of a picture; without it the editor asks by itself. */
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
