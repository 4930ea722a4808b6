export {
  buildFallbackUrls,
  ensureExternalUrlScheme,
  isOpenable,
  isVostrelHost,
  openUrlDirect,
  shouldConfirmExternalUrl,
} from './address';
export {
  ExternalLinkConfirmContext,
  useOpenExternalUrl,
  type OpenExternalUrl,
  type OpenUrlOptions,
} from './context';
export { ExternalLinkConfirmModal, type ExternalLinkConfirmModalProps } from './ExternalLinkConfirmModal';
export { ExternalLinkConfirmProvider } from './ExternalLinkConfirmProvider';
export { OutsideLink } from './OutsideLink';
