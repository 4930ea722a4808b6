import type { Deployment } from './deployment';
import { parseAddress } from './parse-address';

/**
 * Settings with the addresses that the client may request: service, sign-in and storage, crash reports, a
 * picture to save.
 */
const REQUESTED = ['SSE_BASE_URL', 'SUPABASE_URL', 'CRASH_REPORT_DSN', 'ANDROID_APP_QA_CODE_PATH'];

const origins = (deployment: Deployment, names: string[]): string[] => [
  ...new Set(names.flatMap((name) => parseAddress(deployment[name])?.origin ?? [])),
];

/** In development the local service also plays external pages, which frames must be able to show. */
export function contentPolicy(deployment: Deployment, isDevelopment: boolean): string {
  const framed = isDevelopment ? origins(deployment, ['SSE_BASE_URL']) : [];
  return [
    `default-src 'self'`,
    `script-src 'self'`,
    `worker-src 'self' blob:`,
    `style-src 'self' 'unsafe-inline'`,
    `img-src 'self' http: https: data: blob:`,
    `media-src 'self' http: https: data: blob:`,
    `font-src 'self' data:`,
    `connect-src ${["'self'", 'data:', 'blob:', ...origins(deployment, REQUESTED)].join(' ')}`,
    `frame-src ${["'self'", 'blob:', ...framed].join(' ')}`,
    `form-action 'self'`,
    `object-src 'none'`,
    `base-uri 'self'`,
  ].join('; ');
}
