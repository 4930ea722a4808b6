import { useState } from 'react';
import type { AudienceDraft } from '@/agents/model/audience-request';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { defineBegun } from '@/core/auth/begun';
import { keepContactsChoice, type ContactsChoice } from '../changes';
import type { AudienceNewProps } from '../props';

interface Attempt {
  /** What was asked for, to tell whether the same is asked for again. */
  wanted: string;
  /** Null while nobody knows: the answer may have been lost on its way. */
  id: number | null;
  /** The audiences that there were before. */
  before: readonly number[];
}
/** A restart may come before the answer: the form is still there then, and the audience, too. */
const useLastAttempt = defineBegun<Attempt>('audience_start', (attempt) => attempt);

/**
 * Creates an audience and starts its first run. A second attempt with the same conditions goes on with the audience that
 * the first one has made.
 */
export function useFirstRun(onStarted: AudienceNewProps['onStarted']) {
  const store = useAgentStore();
  const last = useLastAttempt('new');
  const [isStarting, setStarting] = useState(false);

  /** False when it cannot be told. */
  async function findMade(name: string, { id, before }: Attempt): Promise<number | undefined | false> {
    await store.getState().refreshAgents();
    const { agents, agentsFailure } = store.getState();
    // The list holds what was made here; only what may have been made cannot be told.
    if (agentsFailure && id === null) return false;
    return agents.find((agent) =>
      id === null ? !before.includes(agent.id) && agent.name === name : agent.id === id,
    )?.id;
  }

  async function create(input: AudienceDraft, choice: ContactsChoice): Promise<number | null> {
    const wanted = JSON.stringify(input);
    const earlier = last.read();
    if (earlier?.wanted === wanted) {
      const made = await findMade(input.name, earlier);
      if (made === false) return null;
      if (made !== undefined) {
        await keepContactsChoice(store, made, choice);
        return made;
      }
    }
    const { agents, createAudience } = store.getState();
    const attempt: Attempt = { wanted, id: null, before: agents.map(({ id }) => id) };
    last.keep(attempt);
    const id = await createAudience({ ...input, contactPolicyEnabled: choice === 'hunter' });
    last.keep({ ...attempt, id });
    return id;
  }

  /** `onCreated` hears that the audience is there, before its run begins. */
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
        last.drop();
        onStarted(id, chatId);
      }
    }
    setStarting(false);
  }
  // Whoever has left the page meanwhile and comes back must not make the same audience again.
  const isCreating = useAgentContext((state) => state.isCreating);
  return { isStarting: isStarting || isCreating, start };
}
