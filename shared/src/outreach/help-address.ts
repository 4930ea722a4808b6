import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';

/** The article about outreach assistants; a deployment may have one of its own. */
export const outreachHelpAddress = (): string =>
  getEnvVar('OUTREACH_HELP_URL', '') || serviceWebAddress('/blog/outreach/');
