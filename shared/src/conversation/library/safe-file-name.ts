/** Matches absolute paths and paths with "." or "..". */
const PATH = /^[/\\]|(?:^|[/\\])\.\.?(?:[/\\]|$)/;

/**
 * Converts an untrusted name to a file name without folders. The slash in names such as "Nordlux A/S" is
 * replaced.
 */
export function toSafeFileName(name: string | null | undefined, fallback: string): string {
  const text = name ?? '';
  const own = (PATH.test(text) ? text.split(/[/\\]/).at(-1) : text.replaceAll(/[/\\]/g, '_'))
    ?.replaceAll(/[\p{Cc}\p{Bidi_Control}]/gu, '')
    .trim();
  return own && !/^\.+$/.test(own) ? own : fallback;
}
