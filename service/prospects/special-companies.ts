import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR, type SeedContext } from '../core';
import { distinctName, inventCompany } from './invent';
import { marketOfCountry, MARKETS } from './markets';
import { LAMPS } from '../trade/trade';
import { EMPTY_CONTACT, type KeyContact, type ProspectCompany } from './records';
import samples from './special-companies.json?raw';

/** How a special company differs from an invented one. */
interface Sample extends Partial<Omit<ProspectCompany, 'key_contact'>> {
  key_contact?: (Partial<KeyContact> & { number: number })[];
  /** For a company with many contacts. */
  contact_count?: number;
  market?: string;
}

/** Special cases among the companies of the account `complete`, such as every kind of contact; the last one has replied to a mail. */
export const specialCompanies = ({ ago, read }: SeedContext): ProspectCompany[] =>
  (read(samples) as Sample[]).map(({ market: code, contact_count, key_contact, ...changes }, index) => {
    const market = code ? marketOfCountry(code) : MARKETS[index % MARKETS.length]!;
    const company = inventCompany({
      id: 9001 + index,
      user_id: ACCOUNTS.complete.user_id,
      market,
      name: changes.display_name ?? distinctName(market, 60 + index),
      goods: LAMPS.goods[0],
      number: 60 + index,
      time: ago(40 * DAY + index * HOUR),
    });
    const many = contact_count && Array.from({ length: contact_count }, (_, at) => ({ number: 100 + at }));
    const contacts = (many || key_contact)?.map(({ number, ...more }) => ({
      ...EMPTY_CONTACT,
      contact_uid: `s${number}`,
      person_id: `p-s${number}`,
      name: `Alex Morgan ${number}`,
      title: 'Category Buyer',
      email: `buyer${number}@silverlake.example`,
      email_status: 'valid' as const,
      ...more,
    }));
    return { ...company, ...changes, ...(contacts && { key_contact: contacts }) };
  });
