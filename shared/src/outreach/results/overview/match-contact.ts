import type { OverviewContactCardSpec } from './OutreachOverviewContactCard';
import type { OutreachOverviewAction, OutreachOverviewKeyContacts } from './data';

/** Those that were left out never wear the colours of the first two. */
const DISCARDED_RANK_OFFSET = 2;

const keyOf = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';

/** The person whom a row is about: by id, else by name, and among those left out last. */
export function matchOverviewContactCard(
  all: OutreachOverviewKeyContacts | null | undefined,
  row: OutreachOverviewAction | null | undefined,
): OverviewContactCardSpec | null {
  const [id, name] = [keyOf(row?.contact_id), keyOf(row?.contact_name)];
  const placeIn = (people: readonly { contact_id?: string | null; name?: string | null }[]) => {
    const byId = id ? people.findIndex((person) => keyOf(person.contact_id) === id) : -1;
    return byId < 0 && name ? people.findIndex((person) => keyOf(person.name) === name) : byId;
  };
  const { contacts = [], discarded = [] } = all ?? {};
  const rank = placeIn(contacts);
  const chosen = contacts[rank];
  if (chosen) {
    const { tier, name: who, title, email, email_status, play, highlight } = chosen;
    const highlighted = highlight === true;
    return { tier, name: who, title, email, emailStatus: email_status, play, highlighted, rank };
  }
  const place = placeIn(discarded);
  const leftOut = discarded[place];
  if (!leftOut) return null;
  const { name: who, title, email, email_status, reason } = leftOut;
  return { name: who, title, email, emailStatus: email_status, reason, rank: place + DISCARDED_RANK_OFFSET };
}
