export { BlurViewWrapper } from './BlurViewWrapper';
export { GeneralMobileHeader, type GeneralMobileHeaderProps } from './GeneralMobileHeader';
export { MobileWebView } from './MobileWebView';
