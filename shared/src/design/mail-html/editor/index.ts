export {
  EMAIL_BASIC_FEATURES,
  type PickImage,
  type RichTextContentConverter,
  type RichTextEditorProps,
  type RichTextFeature,
  type RichTextInsertAction,
} from './editor-props';
export { DEFAULT_IMAGE_WIDTH_OPTIONS, resolveImageOptions, type RichTextImageOptions } from './image-options';
export { RichTextEditor } from './RichTextEditor';
