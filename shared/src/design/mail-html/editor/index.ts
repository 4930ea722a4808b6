export { EMAIL_BASIC_FEATURES, type ChangeStored, type PickImage, type WriteStored } from './editor-props';
export { DEFAULT_IMAGE_WIDTH_OPTIONS, resolveImageOptions } from './image-options';
export { RichTextEditor } from './RichTextEditor';
