import type { EmailMessage } from './types';

/**
 * Merges a page into the known mails, in the service's order of arrival. Sorting by date would place new mails with a
 * wrong sender's clock among old ones. A page without known mails is inserted at its offset.
 */
export function mergePage(
  current: readonly EmailMessage[],
  page: readonly EmailMessage[],
  offset: number,
): EmailMessage[] {
  const pageMails = new Map(page.map((mail) => [String(mail.uid), mail]));
  const isInPage = ({ uid }: EmailMessage) => pageMails.has(String(uid));
  const position = current.findIndex(isInPage);
  return current
    .filter((mail) => !isInPage(mail))
    .toSpliced(position < 0 ? offset : position, 0, ...pageMails.values());
}

/**
 * Marks mails as read that were opened while the page was loading. `atRequest` are the mails from before the request.
 */
export function keepReadState(
  page: readonly EmailMessage[],
  atRequest: readonly EmailMessage[],
  current: readonly EmailMessage[],
): EmailMessage[] {
  const unread = new Set(atRequest.filter(({ is_seen }) => !is_seen).map(({ uid }) => String(uid)));
  const read = new Set(current.filter(({ is_seen }) => is_seen).map(({ uid }) => String(uid)));
  return page.map((mail) =>
    unread.has(String(mail.uid)) && read.has(String(mail.uid)) ? { ...mail, is_seen: true } : mail,
  );
}
