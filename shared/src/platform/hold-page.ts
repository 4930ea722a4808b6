/** Has the page asked for before it is closed or reloaded. Gives what lets it go again. */
export function holdPage(): () => void {
  const end = new AbortController();
  window.addEventListener('beforeunload', (event) => event.preventDefault(), { signal: end.signal });
  return () => end.abort();
}
