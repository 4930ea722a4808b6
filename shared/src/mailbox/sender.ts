const withoutQuotes = (text: string): string => text.replace(/^["']/, '').replace(/["']$/, '').trim();

/** Who a mail is from, as the list names them: the whole text where more than an address follows the name. */
export function senderInList(from?: string | null, address?: string | null): string {
  if (!from) return address || 'Unknown';
  const bracket = from.endsWith('>') ? from.lastIndexOf('<') : 0;
  return withoutQuotes(bracket > 0 ? from.slice(0, bracket).trimEnd() : from);
}

/** The same for an open mail, which has room for the address as well. */
export function senderOf(from?: string | null): { name: string; address: string } {
  const text = from ?? '';
  const bracket = text.indexOf('<');
  const name = bracket > 0 ? withoutQuotes(text.slice(0, bracket).trimEnd()) : text;
  return { name: name || '未知', address: /<([^>]+)>/.exec(text)?.[1] ?? text };
}
