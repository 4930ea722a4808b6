import type { EmailMessage } from './types';

/**
 * A page joins what is held, in the service's order: by arrival. The time that a sender's clock gave a mail may lie days
 * back, and nobody looks there for a new one. A page without any known mail has the place that it was asked for by.
 */
export function mergePage(
  held: readonly EmailMessage[],
  page: readonly EmailMessage[],
  offset: number,
): EmailMessage[] {
  const news = new Map(page.map((mail) => [String(mail.uid), mail]));
  const isInPage = ({ uid }: EmailMessage) => news.has(String(uid));
  const known = held.findIndex(isInPage);
  return held.filter((mail) => !isInPage(mail)).toSpliced(known < 0 ? offset : known, 0, ...news.values());
}

/**
 * What has been opened while a page was on its way is read, whatever the page says. `asked` are the mails that were held
 * when it was asked for, `held` those of now.
 */
export function withoutReadSince(
  page: readonly EmailMessage[],
  asked: readonly EmailMessage[],
  held: readonly EmailMessage[],
): EmailMessage[] {
  const unread = new Set(asked.filter(({ is_seen }) => !is_seen).map(({ uid }) => String(uid)));
  const read = new Set(held.filter(({ is_seen }) => is_seen).map(({ uid }) => String(uid)));
  return page.map((mail) =>
    unread.has(String(mail.uid)) && read.has(String(mail.uid)) ? { ...mail, is_seen: true } : mail,
  );
}
