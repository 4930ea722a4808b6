export { BlurViewWrapper } from './BlurViewWrapper';
export { GeneralMobileHeader } from './GeneralMobileHeader';
export { MobileWebView } from './MobileWebView';
