export { resolveRichTextImageSources } from './resolve-image-sources';
export { WebRichTextViewer, type WebRichTextViewerProps } from './WebRichTextViewer';
