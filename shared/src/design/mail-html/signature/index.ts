export { canonicalToDoc } from './canonical-to-doc';
export {
  blockRawHtml,
  escapeAttr,
  ROW_DIVIDER,
  SIGNATURE_ROOT_STYLE,
  textBlockInner,
} from './canonical-rows';
export { docToCanonical } from './doc-to-canonical';
export * from './limits';
export { parseSignatureHtml } from './parse-signature-html';
export type { SignatureBlock } from './signature-block';
export { htmlToSignaturePlainText, looksLikeSignatureHtml } from './signature-plain-text';
export { SignatureEditor } from './SignatureEditor';
export { isSigimgSrc, parseStoredImageRef, resolveStoredImageSrc, SIGIMG_PREFIX } from './stored-image';
