import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';

/** The help article about outreach assistants; deployments can set their own. */
export const outreachHelpAddress = (): string =>
  getEnvVar('OUTREACH_HELP_URL', '') || serviceWebAddress('/blog/outreach/');
