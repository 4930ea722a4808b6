import { useRef, useState } from 'react';
import type { ContactsChoice } from '@/agents/model/contact-policy';
import { audienceRequest, type AudienceDraft } from '@/agents/model/audience-request';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { saveConditions } from '../changes';
import type { AudienceNewProps } from '../props';

/**
 * Creates an audience and starts its first run. If the run fails, an immediate retry with the same conditions reuses the audience; later
 * the user may have changed it.
 */
export function useFirstRun(onStarted: AudienceNewProps['onStarted']) {
  const store = useAgentStore();
  /** The audience whose run failed, and the conditions that were requested. */
  const failedStart = useRef<{ wanted: string; id: number }>(undefined);
  const [isStarting, setStarting] = useState(false);

  async function create(input: AudienceDraft, choice: ContactsChoice): Promise<number | null> {
    const { refreshAgents, createAudience } = store.getState();
    const draft = { ...input, contactPolicyEnabled: choice === 'hunter' };
    const wanted = JSON.stringify(input);
    const { current: earlier } = failedStart;
    // The user may have deleted it.
    const existing =
      earlier?.wanted === wanted ? (await refreshAgents()).find(({ id }) => id === earlier.id) : undefined;
    const audience = existing ? { id: existing.id, isNew: false } : await createAudience(draft, wanted);
    if (!audience) return null;
    const { id, isNew } = audience;
    failedStart.current = { wanted, id };
    // An audience of an earlier attempt may have other conditions by now.
    return isNew || (await saveConditions(store, id, audienceRequest(draft).prompt_slots)) ? id : null;
  }

  /** Calls `onCreated` once the audience is created, before its run starts. */
  async function start(
    input: AudienceDraft,
    contactsChoice: ContactsChoice,
    leadCount: number,
    onCreated: () => void,
  ): Promise<void> {
    if (isStarting) return;
    setStarting(true);
    const id = await create(input, contactsChoice);
    if (id !== null) {
      onCreated();
      const chatId = await store.getState().runAgentHeadless(id, { contactsChoice, leadCount });
      if (chatId !== null) {
        failedStart.current = undefined;
        onStarted(id, chatId);
      }
    }
    setStarting(false);
  }
  // Prevents a second creation when the user leaves the page during the first one and returns.
  const isCreating = useAgentContext((state) => state.isCreating);
  return { isStarting: isStarting || isCreating, start };
}
