import { useState } from 'react';
import type { AudienceDraft } from '@/agents/model/audience-request';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { defineDraft } from '@/core/auth/define-draft';
import { keepContactsChoice, type ContactsChoice } from '../changes';
import type { AudienceNewProps } from '../props';

interface Attempt {
  /** What was asked for, to tell whether the same is asked for again. */
  wanted: string;
  /** Null while it is unknown whether the audience was created. */
  id: number | null;
  /** The audiences that existed before. */
  before: readonly number[];
}
/** Kept on the device: the client may be closed before the answer arrives. */
const useLastAttempt = defineDraft<Attempt>('audience_start', (attempt) => attempt);

/**
 * Creates an audience and starts its first run. A second attempt with the same conditions goes on with the audience that
 * the first one has made.
 */
export function useFirstRun(onStarted: AudienceNewProps['onStarted']) {
  const store = useAgentStore();
  const last = useLastAttempt('new');
  const [isStarting, setStarting] = useState(false);

  /** The audience of an earlier attempt; its run has not begun. */
  async function findMade({ id }: Attempt): Promise<number | undefined> {
    if (id === null) return undefined;
    const agents = await store.getState().refreshAgents();
    return agents.find((agent) => agent.id === id)?.id;
  }

  async function create(input: AudienceDraft, choice: ContactsChoice): Promise<number | null> {
    const wanted = JSON.stringify(input);
    const kept = last.read();
    const earlier = kept?.wanted === wanted ? kept : undefined;
    const keep = (id: number | null, before: readonly number[]) => last.save({ wanted, id, before });
    const contactPolicyEnabled = choice === 'hunter';
    const id =
      (earlier && (await findMade(earlier))) ??
      (await store.getState().createAudience(
        { ...input, contactPolicyEnabled },
        {
          read: () => earlier && { name: input.name.trim(), before: earlier.before },
          save: ({ before }) => keep(null, before),
          clear: last.discard,
        },
      ));
    if (id === null) return null;
    keep(id, []);
    // An earlier attempt may have stored the other choice.
    if (earlier) await keepContactsChoice(store, id, choice);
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
        last.discard();
        onStarted(id, chatId);
      }
    }
    setStarting(false);
  }
  // Whoever has left the page meanwhile and comes back must not make the same audience again.
  const isCreating = useAgentContext((state) => state.isCreating);
  return { isStarting: isStarting || isCreating, start };
}
