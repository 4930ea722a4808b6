/** Links a signature may carry; the text of any other stays without its link. */
export const isWritableLink = (href: string): boolean => /^(?:https?|mailto|tel):/i.test(href.trim());
