export {
  buildFallbackUrls,
  ensureExternalUrlScheme,
  isOpenable,
  isVostrelHost,
  openUrlDirect,
  shouldConfirmExternalUrl,
} from './address';
export { ExternalLinkConfirmContext, useOpenExternalUrl } from './context';
export { ExternalLinkConfirmModal } from './ExternalLinkConfirmModal';
export { ExternalLinkConfirmProvider } from './ExternalLinkConfirmProvider';
export { OutsideLink } from './OutsideLink';
