/**
 * Makes the browser ask for a confirmation before the page is closed or reloaded; returns the function that ends this.
 */
export function preventPageClose(): () => void {
  const listener = new AbortController();
  window.addEventListener('beforeunload', (event) => event.preventDefault(), { signal: listener.signal });
  return () => listener.abort();
}
