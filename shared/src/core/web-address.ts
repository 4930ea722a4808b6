import { getEnvVar } from './settings';

/** An address on the service's own web site. The host stands without a scheme unless it needs another one. */
export function serviceWebAddress(path = ''): string {
  const host = getEnvVar('DOMAIN', '');
  return `${/^https?:\/\//.test(host) ? '' : 'https://'}${host}${path}`;
}
