import { createStore } from 'zustand/vanilla';
import type { AgentCreateSession } from './types';

/**
 * Forms that were left with unsaved edits or a pending smart fill. They reopen with their agent, or when a smart fill has
 * a result and no other form is open. In memory, so they outlive the account stores but not the page.
 */
export const agentCreateSessionStore = createStore<{ drafts: readonly AgentCreateSession[] }>(() => ({
  drafts: [],
}));

const draftsOf = (userId: string): AgentCreateSession[] =>
  agentCreateSessionStore.getState().drafts.filter((draft) => draft.userId === userId);
const updateDrafts = (change: (drafts: readonly AgentCreateSession[]) => readonly AgentCreateSession[]) =>
  agentCreateSessionStore.setState(({ drafts }) => ({ drafts: change(drafts) }));

export const parked = {
  all: draftsOf,
  find: (userId: string, which: (draft: AgentCreateSession) => boolean) => draftsOf(userId).find(which),
  save: (draft: AgentCreateSession) =>
    updateDrafts((drafts) => [...drafts.filter(({ key }) => key !== draft.key), draft]),
  change: (key: number, fields: Partial<AgentCreateSession>) =>
    updateDrafts((drafts) => drafts.map((draft) => (draft.key === key ? { ...draft, ...fields } : draft))),
  remove: (key: number) => updateDrafts((drafts) => drafts.filter((draft) => draft.key !== key)),
};
