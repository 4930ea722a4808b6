export { resolveRichTextImageSources } from './resolve-image-sources';
export { WebRichTextViewer } from './WebRichTextViewer';
