import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR } from '../core/clock';
import type { SeedContext } from '../core/world';
import { distinctName, inventCompany } from './invent';
import { marketOfCountry, MARKETS, type Market } from './markets';
import { LAMPS } from '../trade/example';
import { EMPTY_CONTACT, type KeyContact, type ProspectCompany } from './records';

type Change = (company: ProspectCompany) => Partial<ProspectCompany>;

const contact = (number: number, more: Partial<KeyContact> = {}): KeyContact => ({
  ...EMPTY_CONTACT,
  contact_uid: `s${number}`,
  person_id: `p-s${number}`,
  name: `Alex Morgan ${number}`,
  title: 'Category Buyer',
  email: `buyer${number}@silverlake.example`,
  email_status: 'valid',
  ...more,
});

const related: Change = () => ({ acquisition_role: 'extra' });

/** Special cases among the companies of the account `complete`. */
export function specialCompanies({ ago }: SeedContext): ProspectCompany[] {
  const trashed: Change = () => ({ deleted_at: ago(2 * DAY) });
  const changes: Change[] = [
    // All contact channels.
    ({ domain }) => ({
      priority: 'p1',
      facebook: `https://social.example/${domain}`,
      instagram: `https://photos.example/${domain}`,
      whatsapp: '+49 151 5550 1234',
      key_contact: [
        contact(1, {
          linkedin: 'https://people.example/in/alexmorgan',
          phone: '+49 151 5550 1234',
          whatsapp: '+49 151 5550 1234',
          whatsapp_status: 'valid',
        }),
      ],
    }),
    // Without contacts: not searched yet, and searched without result.
    () => ({ key_contact: [], company_empty: false }),
    () => ({ key_contact: [], company_empty: true }),
    () => ({ website_url: 'unreachable' }),
    () => ({ email_addresses: ['-'], key_contact: [contact(2, { email: '-', phone: '-' })] }),
    () => ({ key_contact: [contact(3, { name: '' }), contact(4)] }),
    () => ({ key_words: ['lamps, indoor', 'wholesale'] }),
    () => ({ key_contact: Array.from({ length: 60 }, (_, index) => contact(100 + index)) }),
    () => ({
      display_name:
        'Vereinigte Norddeutsche Großhandelsgesellschaft für Leuchten, Elektroinstallation und Haustechnik mbH & Co. KG',
    }),
    () => ({ created_at: null }),
    () => ({ sea_group_id: 2, outreach_agent_id: 21, status: 'in_progress' }),
    () => ({
      sea_group_id: 1,
      outreach_return: { last_followed_at: ago(4 * DAY), agent_name: 'Luna', reason: '三次触达后没有回复' },
    }),
    () => ({ background_check_in_progress: true }),
    ...Array.from({ length: 4 }, () => related),
    ...Array.from({ length: 3 }, () => trashed),
    // Contacts whose address, phone number or account can or cannot be found.
    () => ({
      key_contact: [
        contact(5, { email: '', email_status: 'unknown' }),
        contact(6),
        contact(7, { email: '', email_status: 'unknown', phone: '+49 151 5550 7007' }),
        contact(8, { phone: '+49 151 5550 8008' }),
      ],
    }),
    // The customer who replied to a mail according to the seeded message centre.
    ({ id, user_id, created_at }) => ({
      ...inventCompany({
        id,
        user_id,
        market: marketOfCountry('ES'),
        name: 'Casa Brillante S.L.',
        product: LAMPS.goods[0],
        number: 60,
        time: created_at ?? '',
      }),
      key_contact: [contact(200, { name: 'Marisol Vega', email: 'marisol.vega@casabrillante.example' })],
    }),
  ];
  return changes.map((change, index) => {
    const market = MARKETS[index % MARKETS.length] as Market;
    const company = inventCompany({
      id: 9001 + index,
      user_id: ACCOUNTS.complete.user_id,
      market,
      name: distinctName(market, 60 + index),
      product: LAMPS.goods[0],
      number: 60 + index,
      time: ago(40 * DAY + index * HOUR),
    });
    return { ...company, ...change(company) };
  });
}
