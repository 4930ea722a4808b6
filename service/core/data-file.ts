import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { StoredWorlds, Worlds } from './worlds';

const BYTES = '$bytes';

/** Serialises the worlds as JSON, with the bytes of stored files as base64. */
export const stringifyWorlds = (worlds: StoredWorlds): string =>
  JSON.stringify(worlds, function (this: Record<string, unknown>, key, value: unknown) {
    // Here `value` is already the result of Buffer's toJSON, so the original is read from its parent.
    const original = this[key];
    return original instanceof Uint8Array ? { [BYTES]: Buffer.from(original).toString('base64') } : value;
  });

export const parseWorlds = (text: string): StoredWorlds =>
  JSON.parse(text, (_key, value: unknown) => {
    const encoded =
      value && typeof value === 'object' ? (value as Record<string, unknown>)[BYTES] : undefined;
    return typeof encoded === 'string' ? new Uint8Array(Buffer.from(encoded, 'base64')) : value;
  }) as StoredWorlds;

export function loadWorlds(file: string): StoredWorlds {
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
    // Moves the unreadable file aside instead of overwriting it, and starts with fresh data.
    const aside = `${file}.unreadable`;
    renameSync(file, aside);
    console.error(`service: ${file} could not be read; it is kept as ${aside} and the world starts afresh`);
    return {};
  }
}

/** Writes the worlds to the file shortly after they change. Returns a function that writes the last state and stops. */
export function persistWorlds(file: string, worlds: Worlds, every = 500): () => void {
  let storedChanges = worlds.changes();
  const write = () => {
    const currentChanges = worlds.changes();
    if (currentChanges === storedChanges) return;
    mkdirSync(dirname(file), { recursive: true });
    // Writes a new file and renames it, so that a crash leaves either the old or the new one intact.
    writeFileSync(`${file}.new`, stringifyWorlds(worlds.store()));
    renameSync(`${file}.new`, file);
    storedChanges = currentChanges;
  };
  const timer = setInterval(write, every);
  return () => {
    clearInterval(timer);
    write();
  };
}
