import { searchable } from '@/platform/searchable';
import type { OutreachAssistant } from '../model/assistant';

/** Those whose name, company, sender or description holds the text. */
export function findAssistants(agents: readonly OutreachAssistant[], search: string): OutreachAssistant[] {
  const wanted = searchable(search);
  return agents.filter(({ name, description, prompt_slots }) =>
    [name, prompt_slots?.company?.company_name, prompt_slots?.sender?.sender_name, description].some((text) =>
      searchable(text).includes(wanted),
    ),
  );
}
