import { createStore } from 'zustand/vanilla';
import type { AgentCreateSession } from './types';

/**
 * Forms that were left with something in them: they come back when their agent is opened again, or when their smart
 * fill has found something and no other form is open. Outlives the stores of the business screens, not the page.
 */
export const agentCreateSessionStore = createStore<{ drafts: readonly AgentCreateSession[] }>(() => ({
  drafts: [],
}));

const draftsOf = (userId: string): AgentCreateSession[] =>
  agentCreateSessionStore.getState().drafts.filter((draft) => draft.userId === userId);
const put = (change: (drafts: readonly AgentCreateSession[]) => readonly AgentCreateSession[]) =>
  agentCreateSessionStore.setState(({ drafts }) => ({ drafts: change(drafts) }));

export const parked = {
  all: draftsOf,
  find: (userId: string, which: (draft: AgentCreateSession) => boolean) => draftsOf(userId).find(which),
  save: (draft: AgentCreateSession) =>
    put((drafts) => [...drafts.filter(({ key }) => key !== draft.key), draft]),
  change: (key: number, fields: Partial<AgentCreateSession>) =>
    put((drafts) => drafts.map((draft) => (draft.key === key ? { ...draft, ...fields } : draft))),
  remove: (key: number) => put((drafts) => drafts.filter((draft) => draft.key !== key)),
};
