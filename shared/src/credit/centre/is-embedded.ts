/** Whether the page stands in the client's preview, which has a title and a way out of its own. */
export function getIsMobileParamFromWindow(): boolean {
  const { search, hash } = window.location;
  const [, ...afterRoute] = hash.split('?');
  return [search, afterRoute.join('?')].some(
    (query) => new URLSearchParams(query).get('isMobile') === 'true',
  );
}
