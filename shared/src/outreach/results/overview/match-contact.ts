import type { OverviewContactCardSpec } from './OutreachOverviewContactCard';
import type { OutreachOverviewAction, OutreachOverviewKeyContacts } from './data';

const normalize = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';

/** Finds an action's contact by id, then by name; selected contacts take precedence over discarded ones. */
export function matchOverviewContactCard(
  keyContacts: OutreachOverviewKeyContacts | null | undefined,
  action: OutreachOverviewAction,
): OverviewContactCardSpec | null {
  const [id, name] = [normalize(action.contact_id), normalize(action.contact_name)];
  const findIndexIn = (people: readonly { contact_id?: string | null; name?: string | null }[]) => {
    const byId = id ? people.findIndex((person) => normalize(person.contact_id) === id) : -1;
    return byId < 0 && name ? people.findIndex((person) => normalize(person.name) === name) : byId;
  };
  const { contacts = [], discarded = [] } = keyContacts ?? {};
  const rank = findIndexIn(contacts);
  const contact = contacts[rank];
  return contact ? { ...contact, rank } : (discarded[findIndexIn(discarded)] ?? null);
}
