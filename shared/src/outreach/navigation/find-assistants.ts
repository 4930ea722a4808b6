import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { OutreachAssistant } from '../model/assistant';

/** Those whose name, company, sender or description holds the text. */
export function findAssistants(agents: readonly OutreachAssistant[], search: string): OutreachAssistant[] {
  const wanted = normalizeForSearch(search);
  return agents.filter(({ name, description, prompt_slots }) =>
    [name, prompt_slots?.company?.company_name, prompt_slots?.sender?.sender_name, description].some((text) =>
      normalizeForSearch(text).includes(wanted),
    ),
  );
}
