import { isRecord } from '@/platform/is-record';
import { hashText } from '@/platform/text-hash';

const MAX_KEY_LENGTH = 100;
/** What a key may not hold, and a sign that would read as an escaped one. */
// oxlint-disable-next-line no-control-regex -- control characters are forbidden, too
const TO_ESCAPE = /[<>:"/\\|?*\u0000-\u001f]|%(?=[0-9A-F]{2})/g;
const ESCAPED = /%(25|3C|3E|3A|22|2F|5C|7C|3F|2A|[01][0-9A-F])/g;
const HASHED = '%~';

const escape = (sign: string): string => `%${sign.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`;

/** A valid key for an entry of any name. A name that is valid itself stays as it is. */
export function draftKey(prefix: string, name: string): string {
  const key = prefix + name.replace(TO_ESCAPE, escape);
  return key.length > MAX_KEY_LENGTH ? prefix + HASHED + hashText(name).replace(':', '-') : key;
}

const isHashed = (prefix: string, key: string): boolean => key.startsWith(prefix + HASHED);

/** A long name stands beside its entry, since the key does not tell it. */
export const packDraft = (prefix: string, name: string, entry: unknown): unknown =>
  isHashed(prefix, draftKey(prefix, name)) ? { name, entry } : entry;

export function unpackDraft(prefix: string, key: string, stored: unknown): { name: string; entry: unknown } {
  if (isHashed(prefix, key) && isRecord(stored) && typeof stored['name'] === 'string')
    return { name: stored['name'], entry: stored['entry'] };
  const name = key
    .slice(prefix.length)
    .replace(ESCAPED, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));
  return { name, entry: stored };
}
