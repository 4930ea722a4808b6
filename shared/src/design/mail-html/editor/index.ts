export {
  EMAIL_BASIC_FEATURES,
  type ChangeStored,
  type PickImage,
  type RichTextContentConverter,
  type RichTextEditorProps,
  type RichTextFeature,
  type RichTextInsertAction,
  type WriteStored,
} from './editor-props';
export { DEFAULT_IMAGE_WIDTH_OPTIONS, resolveImageOptions, type RichTextImageOptions } from './image-options';
export { RichTextEditor } from './RichTextEditor';
