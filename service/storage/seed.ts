import { defineData, type World } from '../core';
import { seededFiles } from '../files/seeded';
import { avatarPicture } from './pictures';
import type { StoredObject } from './records';

export const objects = defineData('objects', ({ world }): StoredObject[] => [
  { key: 'avatars/users/u-complete/avatar.png', content: avatarPicture([22, 140, 130]), type: 'image/png' },
  ...seededFiles(world).map(({ place, content, record }) => ({
    key: place,
    content,
    type: record.meta.mime_type,
  })),
]);

/** Buckets that can be read without signing in. */
export const PUBLIC_BUCKETS = ['avatars', 'chat-image', 'public-resource'];

export const readObject = (world: World, bucket: string, path: string): StoredObject | undefined =>
  world.get(objects).find(({ key }) => key === `${bucket}/${path}`);

/** Stores or replaces an object; strings are stored as UTF-8. */
export function putObject(
  world: World,
  bucket: string,
  path: string,
  content: Uint8Array | string,
  type: string,
): void {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  const old = readObject(world, bucket, path);
  if (old) Object.assign(old, { content: bytes, type });
  else world.get(objects).push({ key: `${bucket}/${path}`, content: bytes, type });
}
