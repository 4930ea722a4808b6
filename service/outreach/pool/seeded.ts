import { NOBODY, type KeyContact, type ProspectCompany } from '../../prospects/records';

/** How many companies the seeded assistants of the account "complete" follow. The first has one from the start. */
const POOLS = [
  { agent: 21, size: 44 },
  { agent: 22, size: 12 },
  { agent: 23, size: 6 },
];
/** The message centre tells of these: they are in the pools for certain. */
const TOLD_OF = ['Casa Brillante S.L.', 'Nordwind Leuchten GmbH', 'Oriel Trading FZE'];
/** The companies of the first chat stay free, so that there are some to add. */
const FREE_LIST = 103;

const isToldOf = ({ display_name }: ProspectCompany) => Number(TOLD_OF.includes(display_name));

/** Puts companies that can be written to into the pools; these are in no group. */
export function fillPools(companies: readonly ProspectCompany[]): void {
  const free = companies
    .filter(
      (company) =>
        canBeWrittenTo(company) &&
        !company.deleted_at &&
        !company.outreach_agent_id &&
        !company.chat_card_ids.includes(FREE_LIST),
    )
    .toSorted((a, b) => isToldOf(b) - isToldOf(a));
  for (const { agent, size } of POOLS)
    for (const company of free.splice(0, size))
      Object.assign(company, { outreach_agent_id: agent, sea_group_id: null });
}

/** An address that is not yet unlocked counts as none. */
const peopleToWriteTo = ({ key_contact }: Pick<ProspectCompany, 'key_contact'>) =>
  key_contact.filter(({ email, email_locked }) => email.includes('@') && !email_locked);

const canBeWrittenTo = (company: ProspectCompany) => peopleToWriteTo(company).length > 0;

/** Whom mails go to: people there, or whoever reads the company's own address. */
export function reachableContacts(
  company: Pick<ProspectCompany, 'key_contact' | 'email_addresses'>,
): KeyContact[] {
  const people = peopleToWriteTo(company);
  const email = company.email_addresses.find((address) => address.includes('@'));
  return people.length || !email ? people : [{ ...NOBODY, contact_uid: email, email }];
}
