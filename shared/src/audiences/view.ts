import type { AgentRouteState } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';

/** What the page of the audiences can show. */
export type AudienceView =
  | { name: 'guest' | 'editor' | 'loading' | 'failed' | 'hub' }
  | { name: 'workspace'; agent: AcquisitionAgent }
  /** `copyFrom` is the audience whose conditions a new one begins with. */
  | { name: 'new'; copyFrom: AcquisitionAgent | undefined };

interface Situation {
  isSignedIn: boolean;
  /** An agent's form is open. */
  isEditing: boolean;
  /** The list is on its way, or has never been read. */
  isLoading: boolean;
  /** The list could not be read, so that nobody knows whether there is one. */
  hasFailed: boolean;
  agents: readonly AcquisitionAgent[];
  route: AgentRouteState;
}

/** The address says what is wanted, the list what there is. */
export function viewOf(situation: Situation): AudienceView {
  const { isSignedIn, isEditing, isLoading, hasFailed, agents, route } = situation;
  if (!isSignedIn) return { name: 'guest' };
  if (isEditing) return { name: 'editor' };
  const agent = agents.find(({ id }) => id === route.agentId);
  if (agent) return { name: 'workspace', agent };
  if (isLoading && !agents.length) return { name: 'loading' };
  if (!route.isNew && agents.length) return { name: 'hub' };
  if (!route.isNew && hasFailed) return { name: 'failed' };
  return { name: 'new', copyFrom: agents.find(({ id }) => id === route.copyFromId) };
}
