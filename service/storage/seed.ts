import { defineData, type World } from '../core';
import { placeOf } from '../files/records';
import { seededFiles } from '../files/seeded';
import { avatarPicture } from './pictures';

interface StoredObject {
  /** Bucket and path, "avatars/users/u-1/avatar.png". */
  key: string;
  content: Uint8Array;
  type: string;
}

export const objects = defineData('objects', ({ world }): StoredObject[] => [
  { key: 'avatars/users/u-complete/avatar.png', content: avatarPicture([22, 140, 130]), type: 'image/png' },
  ...seededFiles(world).map(({ content, record }) => ({
    key: placeOf(record),
    content,
    type: record.meta.mime_type,
  })),
]);

/** Buckets that can be read without signing in. */
export const PUBLIC_BUCKETS = ['avatars', 'chat-image', 'public-resource'];

export const readObject = (world: World, key: string): StoredObject | undefined =>
  world.get(objects).find((object) => object.key === key);

/** Stores or replaces the object with this bucket and path; strings are stored as UTF-8. */
export function putObject(world: World, key: string, text: Uint8Array | string, type: string): void {
  const content = typeof text === 'string' ? new TextEncoder().encode(text) : text;
  const old = readObject(world, key);
  if (old) Object.assign(old, { content, type });
  else world.get(objects).push({ key, content, type });
}
