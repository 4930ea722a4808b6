const withoutQuotes = (text: string): string => text.replace(/^["']/, '').replace(/["']$/, '').trim();

/** The sender's name in the list; the whole text if something follows the address. */
export function senderInList(from?: string | null, address?: string | null): string {
  if (!from) return address || 'Unknown';
  const bracket = from.endsWith('>') ? from.lastIndexOf('<') : 0;
  // Some programs send an empty name: "" <info@acme.com>.
  return withoutQuotes(bracket > 0 ? from.slice(0, bracket).trimEnd() : from) || senderOf(from).address;
}

/**
 * The address is at the end, followed by at most a comment. The name may contain another address: "John
 * <john@buyer.com>" <eve@x.com>.
 */
const WITH_ADDRESS = /^(.+)<([^<>]+)>\s*(?:\([^()]*\)\s*)?$/s;

/** The sender's name and address in an open mail. */
export function senderOf(from?: string | null): { name: string; address: string } {
  const text = from ?? '';
  const [, displayName, address] = WITH_ADDRESS.exec(text) ?? [];
  const name = displayName === undefined ? text : withoutQuotes(displayName.trimEnd());
  const shownAddress = address ?? /<([^>]+)>/.exec(text)?.[1] ?? text;
  return { name: name || shownAddress || '未知', address: shownAddress };
}
