import type { EmailMessage } from './types';

/** A page joins what is held: known mails keep their place and take the newer record, new ones follow at the end. */
export function mergePage(held: readonly EmailMessage[], page: readonly EmailMessage[]): EmailMessage[] {
  const merged = new Map(held.map((mail) => [String(mail.uid), mail]));
  for (const mail of page) merged.set(String(mail.uid), mail);
  return [...merged.values()];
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

/** As a reader expects them, wherever they were put in. A mail without a time stays behind the one before it. */
export function newestFirst(mails: readonly EmailMessage[]): EmailMessage[] {
  let before = Infinity;
  return mails
    .map((mail) => {
      const time = Date.parse(mail.date ?? '');
      before = Number.isNaN(time) ? before : time;
      return { mail, time: before };
    })
    .toSorted((a, b) => (a.time === b.time ? 0 : b.time - a.time))
    .map(({ mail }) => mail);
}
