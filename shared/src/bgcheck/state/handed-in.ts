import { readNote, writeNote } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';

const KEY = 'sw.checks.handed_in';
/** Whoever hands in the same later means to have it checked anew. */
const LASTS_MS = 24 * 60 * 60 * 1000;

/** Work that was handed in and not confirmed by an answer yet, with the token by which the service knows it. */
export interface HandedIn {
  work: string;
  token: string;
  /** When it was last handed in. */
  at: number;
}
/** Also in a window that stays open for days. */
export const isFresh = ({ at }: Pick<HandedIn, 'at'>): boolean => Date.now() - at < LASTS_MS;

/** Also of a window that was closed before the answer came. */
export function readHandedIn(): HandedIn | null {
  const { work, token, at } = parseJsonObject(readNote('localStorage', KEY)) ?? {};
  const isWhole = typeof at === 'number' && typeof work === 'string' && typeof token === 'string';
  return isWhole && isFresh({ at }) ? { work, token, at } : null;
}
export const writeHandedIn = (handedIn: HandedIn | null): void =>
  writeNote('localStorage', KEY, handedIn && JSON.stringify(handedIn));
