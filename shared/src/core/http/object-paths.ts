import { encodeText } from '@/platform/encode-text';
import { STORAGE_BASE_URL } from './base-addresses';

export const PUBLIC_RESOURCE_BUCKET = 'public-resource';

/** Encodes a path segment. ".." is escaped, so that no name can leave its folder. */
const segment = (name: string): string =>
  /^\.{1,2}$/.test(name) ? name.replaceAll('.', '%252E') : encodeText(name);
const encoded = (path: string): string => path.split('/').map(segment).join('/');

export const objectPath = (bucket: string, path: string): string =>
  `/storage/v1/object/${encoded(bucket)}/${encoded(path)}`;

export const buildPublicObjectUrl = (bucket: string, key: string): string =>
  `${STORAGE_BASE_URL}/storage/v1/object/public/${encoded(bucket)}/${encoded(key)}`;
