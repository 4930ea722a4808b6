import { serviceWebAddress } from '@/core/web-address';

/** A link that other people can open: on the service's web site, not on this page's own address. Empty without a hash. */
export const buildShareLink = (hash: string | undefined): string =>
  hash?.trim() ? serviceWebAddress(`/sharing?sharing_hash=${encodeURIComponent(hash)}`) : '';
