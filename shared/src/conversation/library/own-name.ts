/** The last part of a name that came from elsewhere: it may name a file, never a folder to put it in. */
export function ownName(name: string | null | undefined, fallback: string): string {
  const last = (name ?? '')
    .split(/[/\\]/)
    .at(-1)
    ?.replaceAll(/[\p{Cc}\p{Bidi_Control}]/gu, '')
    .trim();
  return last && !/^\.+$/.test(last) ? last : fallback;
}
