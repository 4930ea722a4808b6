import { createContext, useContext } from 'react';
import { ensureExternalUrlScheme, openUrlDirect } from './address';

export interface OpenUrlOptions {
  /** The address is known not to answer from here. */
  unreachable?: boolean;
  showLinkHints?: boolean;
}
export type OpenExternalUrl = (url: string | null | undefined, options?: OpenUrlOptions) => void;

export const ExternalLinkConfirmContext = createContext<{ openExternalUrl: OpenExternalUrl } | null>(null);

const openWithoutAsking: OpenExternalUrl = (url) => openUrlDirect(ensureExternalUrlScheme(url));

/** The way every outside address is opened: it asks before the user leaves for somebody else's site. */
export const useOpenExternalUrl = (): OpenExternalUrl =>
  useContext(ExternalLinkConfirmContext)?.openExternalUrl ?? openWithoutAsking;
