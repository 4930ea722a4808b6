export {
  resolveWebCaptureRoot,
  SHARE_IMAGE_CAPTURE_DOM_ID,
  unwrapWebHostElement,
  waitWebFontsReady,
  WEB_CAPTURE_OFFSCREEN_LEFT_PX,
} from './capture-root';
export { captureDomWithModernScreenshot, captureShareImageStack } from './capture-share-image';
