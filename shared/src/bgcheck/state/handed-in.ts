import { readNote, writeNote } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';

const KEY = 'sw.checks.handed_in';
/** Whoever hands in the same later means to have it checked anew. */
const LASTS_MS = 24 * 60 * 60 * 1000;

/** Work that was handed in and not confirmed by an answer yet, with the token by which the service knows it. */
export interface HandedIn {
  work: string;
  token: string;
}

/** Also of a window that was closed before the answer came. */
export function readHandedIn(): HandedIn | null {
  const { work, token, at } = parseJsonObject(readNote('localStorage', KEY)) ?? {};
  const isFresh = typeof at === 'number' && Date.now() - at < LASTS_MS;
  return isFresh && typeof work === 'string' && typeof token === 'string' ? { work, token } : null;
}
export const writeHandedIn = (handedIn: HandedIn | null): void =>
  writeNote('localStorage', KEY, handedIn && JSON.stringify({ ...handedIn, at: Date.now() }));
