import type { OverviewContactCardSpec } from './OutreachOverviewContactCard';
import type { OutreachOverviewAction, OutreachOverviewKeyContacts } from './data';

/** Discarded contacts never get the emphasised ranks 0 and 1. */
const DISCARDED_RANK_OFFSET = 2;

const normalize = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';

/** Finds a row's contact by id, then by name; selected contacts take precedence over discarded ones. */
export function matchOverviewContactCard(
  keyContacts: OutreachOverviewKeyContacts | null | undefined,
  row: OutreachOverviewAction | null | undefined,
): OverviewContactCardSpec | null {
  const [id, name] = [normalize(row?.contact_id), normalize(row?.contact_name)];
  const findIndexIn = (people: readonly { contact_id?: string | null; name?: string | null }[]) => {
    const byId = id ? people.findIndex((person) => normalize(person.contact_id) === id) : -1;
    return byId < 0 && name ? people.findIndex((person) => normalize(person.name) === name) : byId;
  };
  const { contacts = [], discarded = [] } = keyContacts ?? {};
  const rank = findIndexIn(contacts);
  const contact = contacts[rank];
  if (contact) {
    const { tier, name: contactName, title, email, email_status, play, highlight } = contact;
    const highlighted = highlight === true;
    return { tier, name: contactName, title, email, emailStatus: email_status, play, highlighted, rank };
  }
  const discardedIndex = findIndexIn(discarded);
  const discardedContact = discarded[discardedIndex];
  if (!discardedContact) return null;
  const { name: contactName, title, email, email_status, reason } = discardedContact;
  return {
    name: contactName,
    title,
    email,
    emailStatus: email_status,
    reason,
    rank: discardedIndex + DISCARDED_RANK_OFFSET,
  };
}
