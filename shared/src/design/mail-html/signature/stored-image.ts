import { buildPublicObjectUrl, PUBLIC_RESOURCE_BUCKET } from '@/core/http/object-paths';

/** The prefix of references to uploaded images; they are resolved to addresses only for display. */
export const SIGIMG_PREFIX = 'sigimg:public-resource/';

type StoredImageRef =
  | { kind: 'placeholder'; key: string }
  | { kind: 'url'; url: string }
  | { kind: 'unsupported' };

export function parseStoredImageRef(src: string): StoredImageRef {
  const text = src.trim();
  if (text.startsWith(SIGIMG_PREFIX)) return { kind: 'placeholder', key: text.slice(SIGIMG_PREFIX.length) };
  return /^(?:https?:\/\/|data:image\/)/i.test(text) ? { kind: 'url', url: text } : { kind: 'unsupported' };
}

/** Returns the address of a stored image for display; '' if it cannot be shown. */
export function resolveStoredImageSrc(src: string): string {
  const ref = parseStoredImageRef(src);
  if (ref.kind === 'url') return ref.url;
  return ref.kind === 'placeholder' && ref.key ? buildPublicObjectUrl(PUBLIC_RESOURCE_BUCKET, ref.key) : '';
}

export const isSigimgSrc = (src: string): boolean => src.trim().startsWith('sigimg:');
