import { getEnvVar } from '../settings';

const DEVELOPMENT_ADDRESS = 'http://127.0.0.1:8089/api/r';

export const WEB_API_BASE_URL = getEnvVar('SSE_BASE_URL', DEVELOPMENT_ADDRESS);
const SUPABASE_API_BASE_URL = getEnvVar('SUPABASE_URL', DEVELOPMENT_ADDRESS);
/** Object storage and authentication are siblings of the functions' path. */
export const STORAGE_BASE_URL = SUPABASE_API_BASE_URL.replace(/\/functions\/v1\/?$/, '');

/** The service, or the object storage, which holds files. */
export type RequestTarget = 'web' | 'storage';
export const baseAddress = (target: RequestTarget): string =>
  target === 'storage' ? STORAGE_BASE_URL : WEB_API_BASE_URL;
