import type { Deployment } from './deployment';
import { parseAddress } from './parse-address';

/** The addresses that the client may call: its service, its sign-in and storage service, its crash reports. */
const CALLED = ['SSE_BASE_URL', 'SUPABASE_URL', 'CRASH_REPORT_DSN'];

export function contentPolicy(deployment: Deployment): string {
  const called = CALLED.flatMap((name) => parseAddress(deployment[name])?.origin ?? []);
  return [
    `default-src 'self'`,
    `script-src 'self'`,
    `worker-src 'self' blob:`,
    `style-src 'self' 'unsafe-inline'`,
    `img-src 'self' http: https: data: blob:`,
    `media-src 'self' http: https: data: blob:`,
    `font-src 'self' data:`,
    `connect-src ${["'self'", 'data:', 'blob:', ...new Set(called)].join(' ')}`,
    `frame-src 'self' http: https: blob:`,
    `object-src 'none'`,
    `base-uri 'self'`,
  ].join('; ');
}
