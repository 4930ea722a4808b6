import { getEnvVar } from '../settings';

const DEVELOPMENT_ADDRESS = 'http://127.0.0.1:8089/api/r';

export const WEB_API_BASE_URL = getEnvVar('SSE_BASE_URL', DEVELOPMENT_ADDRESS);
const WINDMILL_API_BASE_URL = getEnvVar('API_BASE_URL', DEVELOPMENT_ADDRESS);
const SUPABASE_API_BASE_URL = getEnvVar('SUPABASE_URL', DEVELOPMENT_ADDRESS);

/** Object storage and authentication are siblings of the functions' path. */
const withoutFunctionPath = (address: string): string => address.replace(/\/functions\/v1\/?$/, '');
export const STORAGE_BASE_URL = withoutFunctionPath(SUPABASE_API_BASE_URL);

export type RequestTarget = 'web' | 'windmill' | 'supabase' | 'storage';
const BASES: Record<RequestTarget, string> = {
  web: WEB_API_BASE_URL,
  windmill: WINDMILL_API_BASE_URL,
  supabase: SUPABASE_API_BASE_URL,
  storage: STORAGE_BASE_URL,
};
export const baseAddress = (target: string): string =>
  Object.hasOwn(BASES, target) ? BASES[target as RequestTarget] : BASES.web;
