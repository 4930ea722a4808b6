import { createContext, useContext } from 'react';
import { ensureExternalUrlScheme, openUrlDirect } from './address';

export interface OpenUrlOptions {
  /** The site is known to be unreachable from the user's network. */
  unreachable?: boolean;
  showLinkHints?: boolean;
}
export type OpenExternalUrl = (url: string | null | undefined, options?: OpenUrlOptions) => void;

export const ExternalLinkConfirmContext = createContext<{ openExternalUrl: OpenExternalUrl } | null>(null);

const openWithoutConfirmation: OpenExternalUrl = (url) => openUrlDirect(ensureExternalUrlScheme(url));

/** Returns the function that opens external addresses, with a confirmation for foreign sites. */
export const useOpenExternalUrl = (): OpenExternalUrl =>
  useContext(ExternalLinkConfirmContext)?.openExternalUrl ?? openWithoutConfirmation;
