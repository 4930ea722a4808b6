import type { AgentRouteState } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';

/** The views of the audience page. */
export type AudienceView =
  | { name: 'guest' | 'editor' | 'loading' | 'failed' | 'hub' }
  | { name: 'workspace'; agent: AcquisitionAgent }
  /** `copyFrom` is the audience whose conditions are copied into the new one. */
  | { name: 'new'; copyFrom: AcquisitionAgent | undefined };

interface PageState {
  isSignedIn: boolean;
  /** An agent's form is open. */
  isEditing: boolean;
  /** The list is loading or has never been loaded. */
  isLoading: boolean;
  /** Loading the list failed, so an empty list does not mean that there are no audiences. */
  hasFailed: boolean;
  agents: readonly AcquisitionAgent[];
  route: AgentRouteState;
}

/** Selects the view from the address and the loaded list. */
export function viewOf(state: PageState): AudienceView {
  const { isSignedIn, isEditing, isLoading, hasFailed, agents, route } = state;
  if (!isSignedIn) return { name: 'guest' };
  if (isEditing) return { name: 'editor' };
  const agent = agents.find(({ id }) => id === route.agentId);
  if (agent) return { name: 'workspace', agent };
  if (isLoading && !agents.length) return { name: 'loading' };
  if (!route.isNew && agents.length) return { name: 'hub' };
  if (!route.isNew && hasFailed) return { name: 'failed' };
  return { name: 'new', copyFrom: agents.find(({ id }) => id === route.copyFromId) };
}
