/** Classifies the addresses in a page's text. The service writes them with or without a leading slash. */

export const isAssetRef = (address: string): boolean => /^\/?src\//.test(address);
export const isWikiRef = (address: string): boolean => /^\/?wiki\//.test(address);
export const isDeliverableRef = (address: string): boolean => /^\/?deliverables\//.test(address);
/** A web or mail address, or an anchor, which is shown as a link but opens nothing. */
export const safeUrl = (address: string): boolean => /^(?:https?:|mailto:|#)/i.test(address);

export const deliverableSlugOf = (path: string): string =>
  path.replace(/^\/?deliverables\//, '').replace(/\.md$/i, '');
