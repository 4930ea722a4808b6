import { HOUR } from '../core/clock';
import type { Call } from '../core/call';
import { fill } from '../outreach/texts/sentence';
import text from './explore.json?raw';

interface Content {
  tags: object[];
  /** The ids of the items of each tag. */
  tabs: Partial<Record<string, number[]>>;
  items: { id: number }[];
}

/**
 * Reads what an empty chat shows below the tags. The tags are unsorted, with blanks around a name, an empty name, and a tag without
 * items. The last items of the first tab lack a required field or have an unknown type, so the client must leave them out.
 */
export const exploreContent = ({ base, world }: Call): Content =>
  JSON.parse(text, (name, value: unknown) => {
    // In hours from now.
    if (name === 'activity_end_time') return world.time(Number(value) * HOUR);
    return typeof value === 'string' ? fill(value, { base }) : value;
  }) as Content;

export function itemsOf(call: Call, tag: string) {
  const { tabs, items } = exploreContent(call);
  return (tabs[tag] ?? []).map((id) => items.find((item) => item.id === id));
}
