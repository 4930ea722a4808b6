import type { EmailMessage } from './types';

/** A page joins what is held: known mails keep their place and take the newer record, new ones follow at the end. */
export function mergePage(held: readonly EmailMessage[], page: readonly EmailMessage[]): EmailMessage[] {
  const merged = new Map(held.map((mail) => [String(mail.uid), mail]));
  for (const mail of page) merged.set(String(mail.uid), mail);
  return [...merged.values()];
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
