import type { Deployment } from './deployment';
import { parseAddress } from './parse-address';

/** The addresses that the client may call: its service, its sign-in and storage service, its crash reports, the code it saves. */
const CALLED = ['SSE_BASE_URL', 'SUPABASE_URL', 'CRASH_REPORT_DSN', 'ANDROID_APP_QA_CODE_PATH'];

const origins = (deployment: Deployment, names: string[]): string[] => [
  ...new Set(names.flatMap((name) => parseAddress(deployment[name])?.origin ?? [])),
];

/** On a developer's machine the local service plays the pages of others too, so that frames may show them. */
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
    `connect-src ${["'self'", 'data:', 'blob:', ...origins(deployment, CALLED)].join(' ')}`,
    `frame-src ${["'self'", 'blob:', ...framed].join(' ')}`,
    `form-action 'self'`,
    `object-src 'none'`,
    `base-uri 'self'`,
  ].join('; ');
}
