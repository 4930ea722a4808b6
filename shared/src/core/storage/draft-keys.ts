import { isRecord } from '@/platform/is-record';
import { hashText } from '@/platform/text-hash';

const MAX_KEY_LENGTH = 100;
/** Characters that a key may not contain, and percent signs that would read as an escape. */
// oxlint-disable-next-line no-control-regex -- control characters are forbidden, too
const TO_ESCAPE = /[<>:"/\\|?*\u0000-\u001f]|%(?=[0-9A-F]{2})/g;
const ESCAPED = /%(25|3C|3E|3A|22|2F|5C|7C|3F|2A|[01][0-9A-F])/g;
const HASHED = '%~';

const escape = (character: string): string =>
  `%${character.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`;

/** Returns a valid key for a draft of any name. Valid names stay as they are, long ones are hashed. */
export function toStorageKey(prefix: string, name: string): string {
  const key = prefix + name.replace(TO_ESCAPE, escape);
  return key.length > MAX_KEY_LENGTH ? prefix + HASHED + hashText(name).replace(':', '-') : key;
}

const isHashed = (prefix: string, key: string): boolean => key.startsWith(prefix + HASHED);

/** Stores the name with the draft where the key holds only its hash. */
export const packDraft = (prefix: string, name: string, entry: unknown): unknown =>
  isHashed(prefix, toStorageKey(prefix, name)) ? { name, entry } : entry;

export function unpackDraft(prefix: string, key: string, stored: unknown): { name: string; entry: unknown } {
  if (isHashed(prefix, key) && isRecord(stored) && typeof stored['name'] === 'string')
    return { name: stored['name'], entry: stored['entry'] };
  const name = key
    .slice(prefix.length)
    .replace(ESCAPED, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));
  return { name, entry: stored };
}
