import { buildPublicObjectUrl } from '@/core/http';

/**
 * Returns the address of a public file from its storage key, which starts with the bucket. Absolute addresses
 * are returned unchanged.
 */
export function publicFileUrl(keyOrUrl: string): string {
  if (/^https?:\/\//i.test(keyOrUrl)) return keyOrUrl;
  const [bucket = '', ...path] = keyOrUrl.replace(/^\/+/, '').split('/');
  return buildPublicObjectUrl(bucket, path.join('/'));
}
