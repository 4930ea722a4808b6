import { isOpenable } from '@/design/controls/external-link/address';

/** Whether a link is allowed in signatures; for other links only the text is written. */
export const isWritableLink = (href: string): boolean => isOpenable(href.trim());
