import { useMemo, useSyncExternalStore } from 'react';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { getNormalizedWebPathFromWindow, parseWebHashRoute, queryOf } from '@/routing/web-path';

/** The address alone tells which agent the agent page shows. */
export const buildAgentHubUrl = (): string => ROUTES.AGENT;
export const buildAgentNewUrl = (): string => `${ROUTES.AGENT}?new=1`;
export const buildAgentUrl = (id?: number | null): string =>
  id ? `${ROUTES.AGENT}?task=${id}` : buildAgentNewUrl();

export interface AgentRouteState {
  agentId: number | null;
  isNew: boolean;
  /** The agent that a new one takes its fields from. */
  copyFromId: number | null;
}

const queryText = (): string => {
  const route = parseWebHashRoute();
  return route ? queryOf(route) : window.location.search;
};
const idOf = (text: string | null): number | null => {
  const id = Number(text);
  return text && Number.isFinite(id) && id > 0 ? id : null;
};
function readQuery(text: string): AgentRouteState {
  const query = new URLSearchParams(text);
  return {
    agentId: idOf(query.get('task')),
    isNew: query.get('new') === '1',
    copyFromId: idOf(query.get('copy')),
  };
}
export const readAgentRouteState = (): AgentRouteState => readQuery(queryText());

/** Follows the address, also when somebody goes back. */
export function useAgentRoute(): AgentRouteState {
  const text = useSyncExternalStore(subscribeRoute, queryText);
  return useMemo(() => readQuery(text), [text]);
}

export const navigateAgentUrl = (url: string): void => navigation.navigate(url);
/** For an agent that came into being on this page: the way back does not lead to the form that made it. */
export function replaceAgentUrl(id: number): void {
  if (getNormalizedWebPathFromWindow() === ROUTES.AGENT)
    navigation.navigate(buildAgentUrl(id), { replace: true });
}
export const pushNewAudienceFromCopy = (id: number): void =>
  navigation.navigate(`${buildAgentNewUrl()}&copy=${id}`);
