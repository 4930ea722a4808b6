import { useState } from 'react';
import type { ContactsChoice } from '@/agents/model/contact-policy';
import type { AudienceDraft } from '@/agents/model/audience-request';
import { rememberCreation } from '@/agents/calls/create-once';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { defineDraft } from '@/core/auth/define-draft';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { saveContactsChoice } from '../changes';
import type { AudienceNewProps } from '../props';

/** The last start. Stored on the device, so fields keep their names. */
type Attempt = {
  /** The requested audience as JSON, to recognize a retry. */
  wanted: string;
} & (
  | { id: number }
  /** Stored by versions until 1.5.131 while the response to the creation was missing. Can be removed in February 2027. */
  | { id: null; before: readonly number[] }
);
const useLastAttempt = defineDraft<Attempt>('audience_start', (attempt) => attempt);

/**
 * Creates an audience and starts its first run. A retry with the same conditions reuses the audience that the failed attempt
 * has created.
 */
export function useFirstRun(onStarted: AudienceNewProps['onStarted']) {
  const store = useAgentStore();
  const lastAttempt = useLastAttempt('new');
  const [isStarting, setStarting] = useState(false);

  async function create(input: AudienceDraft, choice: ContactsChoice): Promise<number | null> {
    const { refreshAgents, createAudience } = store.getState();
    const wanted = JSON.stringify(input);
    const last = lastAttempt.read();
    const earlier = last?.wanted === wanted ? last : undefined;
    if (earlier?.id === null) {
      unansweredRequests.keep(rememberCreation(wanted, input.name, earlier.before).token, 0);
      lastAttempt.discard();
    }
    // The user may have deleted its audience after the run failed.
    const existing = earlier?.id ? (await refreshAgents()).find(({ id }) => id === earlier.id) : undefined;
    const audience = existing
      ? { id: existing.id, isNew: false }
      : await createAudience({ ...input, contactPolicyEnabled: choice === 'hunter' }, wanted);
    if (!audience) return null;
    const { id, isNew } = audience;
    lastAttempt.save({ wanted, id });
    // The earlier attempt may have created it with the other choice.
    if (!isNew) await saveContactsChoice(store, id, choice);
    return id;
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
        lastAttempt.discard();
        onStarted(id, chatId);
      }
    }
    setStarting(false);
  }
  // Prevents a second creation when the user leaves the page during the first one and returns.
  const isCreating = useAgentContext((state) => state.isCreating);
  return { isStarting: isStarting || isCreating, start };
}
