function withoutEntry(query: string, key: string, value?: string): string {
  const entries = new URLSearchParams(query);
  if (value === undefined || entries.get(key) === value) entries.delete(key);
  const rest = entries.toString();
  return rest && `?${rest}`;
}

/** Takes an entry out of both parts of the address; without a value, whatever it holds. */
export function removeFromAddress(address: string, key: string, value?: string): string {
  const url = new URL(address);
  if (url.searchParams.has(key)) url.search = withoutEntry(url.search, key, value);
  const [route = '', ...query] = url.hash.split('?');
  if (new URLSearchParams(query.join('?')).has(key))
    url.hash = route + withoutEntry(query.join('?'), key, value);
  return url.href;
}

/** Whoever follows the address hears of it as of a step through the history. */
export function replaceAddress(address: string): void {
  if (address === window.location.href) return;
  window.history.replaceState(window.history.state, '', address);
  window.dispatchEvent(new PopStateEvent('popstate', { state: window.history.state }));
}
