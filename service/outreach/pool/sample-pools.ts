import type { ProspectCompany } from '../../prospects/records';
import { contactsWithEmail } from './reachable-contacts';

/** Number of companies that the seeded assistants of the account `complete` follow. */
const POOLS = [
  { agent: 21, size: 44 },
  { agent: 22, size: 12 },
  { agent: 23, size: 6 },
];
/** Companies named in the seeded message centre, which must therefore be in a pool, at the place whose state matches their message. */
export const PLACE_BY_NAME: Record<string, number> = {
  'Casa Brillante S.L.': 4,
  'Oriel Trading FZE': 11,
  'Nordwind Leuchten GmbH': 12,
};
/** The companies of the first chat stay out of the pools, so that some can be added. */
const FREE_LIST = 103;

const isNamedInInbox = ({ display_name }: ProspectCompany) => Object.hasOwn(PLACE_BY_NAME, display_name);

/** Assigns companies with a mail address to the pools and removes them from their groups. */
export function fillPools(companies: readonly ProspectCompany[]): void {
  const availableCompanies = companies
    .filter(
      (company) =>
        contactsWithEmail(company).length > 0 &&
        !company.deleted_at &&
        !company.outreach_agent_id &&
        !company.chat_card_ids.includes(FREE_LIST),
    )
    .toSorted((a, b) => Number(isNamedInInbox(b)) - Number(isNamedInInbox(a)));
  for (const { agent, size } of POOLS)
    for (const company of availableCompanies.splice(0, size))
      Object.assign(company, { outreach_agent_id: agent, sea_group_id: null });
}
