/** Begins at the root or leads upwards. */
const PATH = /^[/\\]|(?:^|[/\\])\.\.?(?:[/\\]|$)/;

/**
 * A name that came from elsewhere, as a file's: it may name the file, never a folder to put it in. The slash of "Nordlux
 * A/S" is a letter.
 */
export function toSafeFileName(name: string | null | undefined, fallback: string): string {
  const text = name ?? '';
  const own = (PATH.test(text) ? text.split(/[/\\]/).at(-1) : text.replaceAll(/[/\\]/g, '_'))
    ?.replaceAll(/[\p{Cc}\p{Bidi_Control}]/gu, '')
    .trim();
  return own && !/^\.+$/.test(own) ? own : fallback;
}
