import { inventCompany, inventCustoms } from '../../prospects/invent';
import { marketsIn, MARKETS, type Market } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import { subjectOf, type Subject } from '../../prospects/subject';
import { goodsIn, type Product } from '../../trade/goods';
import type { Asked } from './script';

export const companyOf = ({ text, user_id, time, trade, quotes, about, find, newId }: Asked): Subject =>
  subjectOf({ text, user_id, time, trade, quoted: quotes[0], about, find, newId: () => newId('company') });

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

/** The market and the goods that a request is about; what it leaves out is the user's own trade. */
export const aimOf = ({
  text,
  trade,
}: Pick<Asked, 'text' | 'trade'>): { market: Market; product: Product } => ({
  market: marketsIn(text)[0] ?? trade.markets[0] ?? (MARKETS[0] as Market),
  product: goodsIn(text) ?? trade.goods[0],
});

/** The companies of the list that was shown last, or as many new ones. */
export function companiesOf(asked: Asked, usual: number): ProspectCompany[] {
  const { text, user_id, time, listed, count, newId } = asked;
  if (listed.length) return listed.slice(0, count);
  const { market, product } = aimOf(asked);
  return Array.from({ length: count ?? usual }, (_, index) =>
    inventCompany({ id: newId('company'), user_id, market, product, number: text.length + index * 3, time }),
  );
}
