import { STORAGE_KEYS, STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { StorageManagerImpl } from '../storage/manager';
import type { AuthData } from './auth-data';

const AUTH = { namespace: STORAGE_NAMESPACES.AUTH };
export const ENTRY = STORAGE_KEYS.AUTH;
const ENTRIES = [ENTRY.ACCESS_TOKEN, ENTRY.REFRESH_TOKEN, ENTRY.USER_ID, ENTRY.EXPIRES_AT] as const;
export type Entry = (typeof ENTRIES)[number];

/**
 * Stored briefly as the user id at sign-out, so that other windows can distinguish a sign-out from a lost
 * session.
 */
const SIGNED_OUT_USER = '-';

/** Whether a token is a valid header value. One with a line break would make every request fail. */
function isValidHeader(token: string): boolean {
  try {
    return new Headers({ Authorization: `Bearer ${token}` }).has('Authorization');
  } catch {
    return false;
  }
}

/**
 * Reads and writes the four entries of the stored session. They have no expiry in storage: the device's clock
 * may be wrong, and only the service knows whether a session is valid.
 */
export class StoredSession {
  constructor(private readonly storage: StorageManagerImpl) {}

  async read(entry: Entry): Promise<string | undefined> {
    const value = await this.storage.get(entry, AUTH);
    if (typeof value !== 'string' || !value) return undefined;
    return entry === ENTRY.ACCESS_TOKEN && !isValidHeader(value) ? undefined : value;
  }

  async readExpiry(): Promise<Date | undefined> {
    const time = new Date((await this.read(ENTRY.EXPIRES_AT)) ?? '');
    return Number.isNaN(time.getTime()) ? undefined : time;
  }

  async write(entry: Entry, text: string): Promise<void> {
    if (entry === ENTRY.ACCESS_TOKEN && !isValidHeader(text)) throw new Error('The access token is damaged');
    await this.storage.set(entry, text, AUTH);
  }

  async remove(): Promise<void> {
    for (const entry of ENTRIES) await this.storage.remove(entry, AUTH);
  }

  async signOut(): Promise<void> {
    await this.storage.remove(ENTRY.ACCESS_TOKEN, AUTH);
    // Only other windows need this value; if it cannot be stored, the session is still removed.
    await this.storage.set(ENTRY.USER_ID, SIGNED_OUT_USER, AUTH).catch(() => undefined);
    await this.remove();
  }

  /** Calls `listener` when another window stores this entry. The user id may then be `SIGNED_OUT_USER`. */
  onOtherWindow(entry: Entry, listener: (text: string) => void): () => void {
    const entryKey = this.storage.getKeyManager().generateKey(entry, AUTH.namespace);
    const onStorage = ({ key, newValue }: StorageEvent) => {
      if (key === entryKey && newValue) listener(newValue);
    };
    window.addEventListener('storage', onStorage);
    return () => window.removeEventListener('storage', onStorage);
  }

  /**
   * Returns a function that restores the present entries. If that fails, it removes all of them: a mix of two
   * sessions would send one user's requests with another user's token.
   */
  async createSnapshot(): Promise<() => Promise<void>> {
    const texts = new Map<Entry, string | undefined>();
    for (const entry of ENTRIES) texts.set(entry, await this.read(entry));
    return async () => {
      try {
        for (const [entry, text] of texts) {
          if (text === undefined) await this.storage.remove(entry, AUTH);
          else await this.write(entry, text);
        }
      } catch {
        await this.remove();
      }
    };
  }
}

export const isExpired = (time: Date | undefined, margin = 0): boolean =>
  !time || time.getTime() <= Date.now() + margin;

/** Returns the session if all of its parts exist. */
export function completeSession(parts: Partial<AuthData>): AuthData | undefined {
  const { accessToken, refreshToken, userId, expiresAt } = parts;
  return accessToken && refreshToken && userId && expiresAt
    ? { accessToken, refreshToken, userId, expiresAt }
    : undefined;
}
