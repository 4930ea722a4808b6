/** The fragment of an address or path. */
const FRAGMENT = /((?::\/|["'\s(]|^)\/[^\s"'<>\\#]*)#[^\s"'<>\\)]*/g;
/** The value of `code`, `state`, `handoff` or a token in a query, also in an address encoded inside another one. */
const SECRET =
  /(["?&#]|%3F|%26|%23)(code|state|handoff|[\w-]*token[\w-]*)(=|%3D)(?:(?!%26|%23)[^&#\s"'<>\\)])+/gi;

/**
 * Removes fragments, codes, states and tokens, which could be used to sign in, from all addresses in a text. Quotes and
 * backslashes are not changed, so JSON stays valid.
 */
export function scrubAddresses(text: string): string {
  return text.replace(FRAGMENT, '$1').replace(SECRET, '$1$2$3');
}
