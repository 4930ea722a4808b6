function withoutParam(query: string, key: string, value?: string): string {
  const params = new URLSearchParams(query);
  if (value === undefined || params.get(key) === value) params.delete(key);
  const rest = params.toString();
  return rest && `?${rest}`;
}

/**
 * Removes a parameter from the address's query and from the query inside its fragment; if `value` is given,
 * only if it has that value.
 */
export function removeQueryParam(address: string, key: string, value?: string): string {
  const url = new URL(address);
  if (url.searchParams.has(key)) url.search = withoutParam(url.search, key, value);
  const [route = '', ...query] = url.hash.split('?');
  if (new URLSearchParams(query.join('?')).has(key))
    url.hash = route + withoutParam(query.join('?'), key, value);
  return url.href;
}

/** Replaces the address and notifies listeners with a `popstate` event. */
export function replaceAddress(address: string): void {
  if (address === window.location.href) return;
  window.history.replaceState(window.history.state, '', address);
  window.dispatchEvent(new PopStateEvent('popstate', { state: window.history.state }));
}
