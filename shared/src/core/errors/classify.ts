import type { ErrorKind } from './error-copy';
import { isCancellation, type NormalizedError } from './normalize';
import { isUserReadableText } from './readable-text';

const TIMEOUT = /timeout|timed\s*out|超时/i;
const NETWORK =
  /failed to fetch|network\s*(?:request\s*)?failed|networkerror|load failed|connection\s*(?:refused|reset)|enotfound|econnrefused|enetunreach/i;

const BY_STATUS: Partial<Record<number, ErrorKind>> = {
  401: 'unauthorized',
  403: 'forbidden',
  404: 'not_found',
  409: 'conflict',
  429: 'rate_limited',
};

export function classify(error: NormalizedError): ErrorKind {
  const { status, name, message = '' } = error;
  const isNetwork = name === 'NetworkError' || NETWORK.test(message);
  const readable = error.candidates.some(isUserReadableText);
  if (error.cancelled || isCancellation(name, message)) return 'cancelled';
  if (error.offline) return 'offline';
  if (name === 'TimeoutError' || TIMEOUT.test(message)) return 'timeout';
  if (isNetwork && (status === undefined || status >= 500)) return 'network';
  if (status !== undefined && status >= 400) {
    return BY_STATUS[status] ?? (status >= 500 ? 'server' : readable ? 'business' : 'validation');
  }
  if (isNetwork) return 'network';
  return readable ? 'business' : 'unknown';
}
