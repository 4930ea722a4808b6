import { isOpenable } from '@/design/controls/external-link/address';

/** Links a signature may carry; the text of any other stays without its link. */
export const isWritableLink = (href: string): boolean => isOpenable(href.trim());
