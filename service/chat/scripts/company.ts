import { inventCompany, inventCustoms } from '../../prospects/invent';
import { marketOf, productOf } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import { subjectOf, type Subject } from '../../prospects/subject';
import type { Asked } from './script';

export const companyOf = ({ text, user_id, time, quotes, about, find, newId }: Asked): Subject =>
  subjectOf({ text, user_id, time, quoted: quotes[0], about, find, newId: () => newId('company') });

/** Whom a mail to the company greets: the contact that was named, else its first. */
export function greetedOf({ key_contact }: ProspectCompany, text: string): string {
  const names = key_contact.map(({ name }) => name.split(' ')[0] ?? name);
  return names.find((name) => text.includes(name)) ?? names[0] ?? 'there';
}

/** Imports of the last year; of a company that the user has brought in, as many as its customs records are. */
export const shipments = ({ trade_presence: [trade] }: Pick<ProspectCompany, 'trade_presence'>): number =>
  trade?.total ?? 12;

/** The records behind that figure. */
export function importsOfYear({ company, market, product }: Subject, time: string) {
  const count = shipments(company);
  return inventCustoms({ company, market, product, count, time, every: Math.min(11, 340 / count) });
}

/** Whoever goes on with the first of them goes on with the best. */
export const bestFirst = (companies: readonly ProspectCompany[]): ProspectCompany[] =>
  companies.toSorted((one, other) => shipments(other) - shipments(one));

/** The companies of the list that was shown last, or as many new ones. */
export function companiesOf(
  { text, user_id, time, listed, count, newId }: Asked,
  usual: number,
): ProspectCompany[] {
  if (listed.length) return listed.slice(0, count);
  const market = marketOf(text);
  const product = productOf(text);
  return Array.from({ length: count ?? usual }, (_, index) =>
    inventCompany({ id: newId('company'), user_id, market, product, number: text.length + index * 3, time }),
  );
}
