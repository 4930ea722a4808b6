import { STORAGE_KEYS, STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { StorageManagerImpl } from '../storage/manager';
import type { AuthData } from './auth-data';

const AUTH = { namespace: STORAGE_NAMESPACES.AUTH };
export const ENTRY = STORAGE_KEYS.AUTH;
const ENTRIES = [ENTRY.ACCESS_TOKEN, ENTRY.REFRESH_TOKEN, ENTRY.USER_ID, ENTRY.EXPIRES_AT] as const;
export type Entry = (typeof ENTRIES)[number];

/** Stands for a moment in the place of the user's id, so that other windows can tell a sign-out from a lost session. */
const NOBODY = '-';

/** Whether a token can travel as a header; one with a line break in it would stop every request. */
function canBeSent(token: string): boolean {
  try {
    return new Headers({ Authorization: `Bearer ${token}` }).has('Authorization');
  } catch {
    return false;
  }
}

/**
 * The four entries of the stored session, without any rule about when they may change. They are kept without an end:
 * this device's clock may be wrong, and only the service knows whether a session still counts.
 */
export class StoredSession {
  constructor(private readonly storage: StorageManagerImpl) {}

  async read(entry: Entry): Promise<string | undefined> {
    const value = await this.storage.get(entry, AUTH);
    if (typeof value !== 'string' || !value) return undefined;
    return entry === ENTRY.ACCESS_TOKEN && !canBeSent(value) ? undefined : value;
  }

  async readExpiry(): Promise<Date | undefined> {
    const time = new Date((await this.read(ENTRY.EXPIRES_AT)) ?? '');
    return Number.isNaN(time.getTime()) ? undefined : time;
  }

  async write(entry: Entry, text: string): Promise<void> {
    if (entry === ENTRY.ACCESS_TOKEN && !canBeSent(text)) throw new Error('The access token is damaged');
    await this.storage.set(entry, text, AUTH);
  }

  async remove(): Promise<void> {
    for (const entry of ENTRIES) await this.storage.remove(entry, AUTH);
  }

  async signOut(): Promise<void> {
    await this.storage.remove(ENTRY.ACCESS_TOKEN, AUTH);
    // Other windows can do without it; this one must get rid of its session.
    await this.storage.set(ENTRY.USER_ID, NOBODY, AUTH).catch(() => undefined);
    await this.remove();
  }

  /** Hears what another window stores here; as the user that may be nobody. */
  onOtherWindow(entry: Entry, listener: (text: string) => void): () => void {
    const entryKey = this.storage.getKeyManager().generateKey(entry, AUTH.namespace);
    const hear = ({ key, newValue }: StorageEvent) => {
      if (key === entryKey && newValue) listener(newValue);
    };
    window.addEventListener('storage', hear);
    return () => window.removeEventListener('storage', hear);
  }

  /**
   * Remembers the entries and gives the way back to them. Half a new session beside half an old one would sign
   * one user's requests with another's name, so when the way back fails too, none is left.
   */
  async remember(): Promise<() => Promise<void>> {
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

export const isPast = (time: Date | undefined, margin = 0): boolean =>
  !time || time.getTime() <= Date.now() + margin;

/** A whole session, or nothing when a part is missing. */
export function wholeSession(parts: Partial<AuthData>): AuthData | undefined {
  const { accessToken, refreshToken, userId, expiresAt } = parts;
  return accessToken && refreshToken && userId && expiresAt
    ? { accessToken, refreshToken, userId, expiresAt }
    : undefined;
}
