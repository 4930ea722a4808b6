import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { OutreachAssistant } from '../model/assistant';

/** Filters assistants by name, company, sender and description. */
export function findAssistants(agents: readonly OutreachAssistant[], search: string): OutreachAssistant[] {
  const query = normalizeForSearch(search);
  return agents.filter(({ name, description, prompt_slots }) =>
    [name, prompt_slots?.company?.company_name, prompt_slots?.sender?.sender_name, description].some((text) =>
      normalizeForSearch(text).includes(query),
    ),
  );
}
