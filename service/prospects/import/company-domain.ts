/** Sites on which many companies have a page; their domain does not identify a company. */
const SHARED_SITES = /(?:^|\.)(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com$/;

/** The domain of a company's own site; '' for pages on shared sites. */
export function domainOf(address: string): string {
  const domain = address
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/^www\./, '')
    .replace(/[/?#:].*$/, '');
  return domain.includes('.') && !SHARED_SITES.test(domain) ? domain : '';
}

/** Domains on which the list has pages of several companies, such as directories and marketplaces. */
export function sharedDomains(
  companies: readonly (readonly [name: string | undefined, address: string | undefined])[],
): ReadonlySet<string> {
  const pagesByDomain = new Map<string, { names: Set<string>; pages: Set<string> }>();
  for (const [name, address] of companies) {
    const domain = domainOf(address ?? '');
    if (!name || !address || !domain) continue;
    const existing = pagesByDomain.get(domain) ?? { names: new Set(), pages: new Set() };
    pagesByDomain.set(domain, existing);
    existing.names.add(name.trim().toLowerCase());
    existing.pages.add(address.trim());
  }
  return new Set(
    [...pagesByDomain].flatMap(([domain, { names, pages }]) =>
      Math.min(names.size, pages.size) > 2 ? domain : [],
    ),
  );
}
