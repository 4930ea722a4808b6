/** What follows "#" in an address or a path, up to the end of it. */
const FRAGMENT = /((?::\/|["'\s(]|^)\/[^\s"'<>\\#]*)#[^\s"'<>\\)]*/g;
/** A `code`, `state`, `handoff` or token in a query, also in one that is encoded inside another address. */
const SECRET =
  /(["?&#]|%3F|%26|%23)(code|state|handoff|[\w-]*token[\w-]*)(=|%3D)(?:(?!%26|%23)[^&#\s"'<>\\)])+/gi;

/**
 * Removes from every address in a text what may sign somebody in: fragments, codes, states and tokens. Neither
 * quotes nor backslashes are touched, so JSON text stays JSON.
 */
export function scrubAddresses(text: string): string {
  return text.replace(FRAGMENT, '$1').replace(SECRET, '$1$2$3');
}
