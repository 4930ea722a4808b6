import { sendChange, type ApiResult } from '@/core/http';
import type { AgentPromptSlots, AgentType } from '../model/record';
import { readSlots } from './read-agent';
import { readData } from './read-data';

interface AutofillRequest {
  agent_type: AgentType;
  /** Empty when there is none. */
  url: string;
  file_keys: readonly string[];
}
interface Autofill {
  preferences: AgentPromptSlots;
  /** The source of each field. */
  fieldSources: Record<string, string>;
}

/** Extracts form values from a web site or files, or else from the user's knowledge base. May take minutes. */
export const autofillAgentPreferences = async ({
  agent_type,
  url,
  file_keys,
}: AutofillRequest): Promise<ApiResult<Autofill>> =>
  readData<Autofill>(
    await sendChange(
      'POST',
      '/agents/preferences/autofill',
      {
        agent_type,
        url,
        merge_mode: 'replace',
        ...(file_keys.length ? { file_keys } : {}),
        ...(url || file_keys.length ? {} : { source: 'knowledge_base' }),
      },
      'bestEffort',
      { timeoutMs: 180_000 },
    ),
    '加载失败',
    ({ preferences, fieldSources }) => {
      const slots = readSlots(preferences);
      return slots ? { preferences: slots, fieldSources: fieldSources ?? {} } : undefined;
    },
  );
