import { serviceWebAddress } from '@/core/web-address';
import { encodeText } from '@/platform/encode-text';

/** The public link on the service's web site, not on this page's own address; empty without a hash. */
export const buildShareLink = (hash: string | undefined): string =>
  hash?.trim() ? serviceWebAddress(`/sharing?sharing_hash=${encodeText(hash)}`) : '';
