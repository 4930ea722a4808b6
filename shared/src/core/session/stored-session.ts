import { STORAGE_KEYS, STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { StorageManagerImpl } from '../storage/manager';
import type { AuthData } from './auth-data';

const AUTH = { namespace: STORAGE_NAMESPACES.AUTH };
export const ENTRY = STORAGE_KEYS.AUTH;
const ENTRIES = [ENTRY.ACCESS_TOKEN, ENTRY.REFRESH_TOKEN, ENTRY.USER_ID, ENTRY.EXPIRES_AT] as const;
type Entry = (typeof ENTRIES)[number];

/** The four entries of the stored session, without any rule about when they may change. */
export class StoredSession {
  constructor(private readonly storage: StorageManagerImpl) {}

  async read(entry: Entry): Promise<string | undefined> {
    const value = await this.storage.get(entry, AUTH);
    return typeof value === 'string' && value ? value : undefined;
  }

  async readExpiry(): Promise<Date | undefined> {
    const time = new Date((await this.read(ENTRY.EXPIRES_AT)) ?? '');
    return Number.isNaN(time.getTime()) ? undefined : time;
  }

  write(entry: Entry, text: string, expires?: Date | number): Promise<void> {
    return this.storage.set(entry, text, expires === undefined ? AUTH : { ...AUTH, expires });
  }

  writeExpiry(time: Date): Promise<void> {
    return this.write(ENTRY.EXPIRES_AT, time.toISOString(), time);
  }

  async remove(): Promise<void> {
    for (const entry of ENTRIES) await this.storage.remove(entry, AUTH);
  }

  /**
   * Remembers the entries and gives the way back to them. Half a new session beside half an old one would sign
   * one user's requests with another's name, so when the way back fails too, none is left.
   */
  async remember(): Promise<() => Promise<void>> {
    const texts = new Map<Entry, string | undefined>();
    for (const entry of ENTRIES) texts.set(entry, await this.read(entry));
    const expiry = Date.parse(texts.get(ENTRY.EXPIRES_AT) ?? '');
    return async () => {
      try {
        for (const [entry, text] of texts) {
          const expires = entry === ENTRY.USER_ID || Number.isNaN(expiry) ? undefined : expiry;
          if (text === undefined) await this.storage.remove(entry, AUTH);
          else await this.write(entry, text, expires);
        }
      } catch {
        await this.remove();
      }
    };
  }
}

export const isPast = (time: Date | undefined, margin = 0): boolean =>
  !time || time.getTime() <= Date.now() + margin;

/** A whole session, or nothing when a part is missing. */
export function wholeSession(parts: Partial<AuthData>): AuthData | undefined {
  const { accessToken, refreshToken, userId, expiresAt } = parts;
  return accessToken && refreshToken && userId && expiresAt
    ? { accessToken, refreshToken, userId, expiresAt }
    : undefined;
}
