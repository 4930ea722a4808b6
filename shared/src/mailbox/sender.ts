const withoutQuotes = (text: string): string => text.replace(/^["']/, '').replace(/["']$/, '').trim();

/** Who a mail is from, as the list names them: the whole text where more than an address follows the name. */
export function senderInList(from?: string | null, address?: string | null): string {
  if (!from) return address || 'Unknown';
  const bracket = from.endsWith('>') ? from.lastIndexOf('<') : 0;
  return withoutQuotes(bracket > 0 ? from.slice(0, bracket).trimEnd() : from);
}

/** The address ends the text, at most a remark follows; a name may hold another one: "John <john@buyer.com>" <eve@x.com>. */
const WITH_ADDRESS = /^(.+)<([^<>]+)>\s*(?:\([^()]*\)\s*)?$/s;

/** The same for an open mail, which has room for the address as well. */
export function senderOf(from?: string | null): { name: string; address: string } {
  const text = from ?? '';
  const [, named, address] = WITH_ADDRESS.exec(text) ?? [];
  const name = named === undefined ? text : withoutQuotes(named.trimEnd());
  return { name: name || '未知', address: address ?? /<([^>]+)>/.exec(text)?.[1] ?? text };
}
