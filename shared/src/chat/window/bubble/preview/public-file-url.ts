import { buildPublicObjectUrl } from '@/core/http';

/** The address of a public file, whose key begins with its bucket. Full addresses stay as they are. */
export function publicFileUrl(keyOrUrl: string): string {
  if (/^https?:\/\//i.test(keyOrUrl)) return keyOrUrl;
  const [bucket = '', ...path] = keyOrUrl.replace(/^\/+/, '').split('/');
  return buildPublicObjectUrl(bucket, path.join('/'));
}
