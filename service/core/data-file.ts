import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { StoredWorlds, Worlds } from './worlds';

const BYTES = '$bytes';

/** Worlds as text; the bytes of stored files travel as base64. */
export const writeWorlds = (worlds: StoredWorlds): string =>
  JSON.stringify(worlds, function (this: Record<string, unknown>, key, value: unknown) {
    // A Buffer has already written itself down in its own way by now.
    const held = this[key];
    return held instanceof Uint8Array ? { [BYTES]: Buffer.from(held).toString('base64') } : value;
  });

export const parseWorlds = (text: string): StoredWorlds =>
  JSON.parse(text, (_key, value: unknown) => {
    const encoded =
      value && typeof value === 'object' ? (value as Record<string, unknown>)[BYTES] : undefined;
    return typeof encoded === 'string' ? new Uint8Array(Buffer.from(encoded, 'base64')) : value;
  }) as StoredWorlds;

export function readWorlds(file: string): StoredWorlds {
  let text: string;
  try {
    text = readFileSync(file, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {};
    throw error;
  }
  try {
    return parseWorlds(text);
  } catch {
    // Keep what cannot be read, and start afresh rather than not at all.
    const aside = `${file}.unreadable`;
    renameSync(file, aside);
    console.error(`service: ${file} could not be read; it is kept as ${aside} and the world starts afresh`);
    return {};
  }
}

/** Writes the worlds shortly after they change. Returns what writes the last state at once and stops. */
export function keepWorlds(file: string, worlds: Worlds, every = 500): () => void {
  let written = worlds.changes();
  const write = () => {
    const now = worlds.changes();
    if (now === written) return;
    mkdirSync(dirname(file), { recursive: true });
    // A whole file takes the old one's place, so that a crash leaves one or the other.
    writeFileSync(`${file}.new`, writeWorlds(worlds.store()));
    renameSync(`${file}.new`, file);
    written = now;
  };
  const timer = setInterval(write, every);
  return () => {
    clearInterval(timer);
    write();
  };
}
