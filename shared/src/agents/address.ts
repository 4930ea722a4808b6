import { useMemo, useSyncExternalStore } from 'react';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { getNormalizedWebPathFromWindow, parseWebHashRoute, queryOf } from '@/routing/web-path';

// The open agent is stored only in the address.
export const buildAgentHubUrl = (): string => ROUTES.AGENT;
export const buildAgentNewUrl = (): string => `${ROUTES.AGENT}?new=1`;
export const buildAgentUrl = (id: number): string => `${ROUTES.AGENT}?task=${id}`;

export interface AgentRouteState {
  agentId: number | null;
  isNew: boolean;
  /** The agent whose fields are copied into the new one. */
  copyFromId: number | null;
}

const queryText = (): string => {
  const route = parseWebHashRoute();
  return route ? queryOf(route) : window.location.search;
};
const parseId = (text: string | null): number | null => {
  const id = Number(text);
  return text && Number.isFinite(id) && id > 0 ? id : null;
};
function readQuery(text: string): AgentRouteState {
  const query = new URLSearchParams(text);
  return {
    agentId: parseId(query.get('task')),
    isNew: query.get('new') === '1',
    copyFromId: parseId(query.get('copy')),
  };
}
export const readAgentRouteState = (): AgentRouteState => readQuery(queryText());

/** The agent route, updated on every navigation including "back". */
export function useAgentRoute(): AgentRouteState {
  const text = useSyncExternalStore(subscribeRoute, queryText);
  return useMemo(() => readQuery(text), [text]);
}

export const navigateAgentUrl = (url: string): void => navigation.navigate(url);
/** Opens an agent that was just created, unless the user has left the page. "Back" then skips the creation form. */
export function replaceAgentUrl(id: number): void {
  if (getNormalizedWebPathFromWindow() === ROUTES.AGENT)
    navigation.navigate(buildAgentUrl(id), { replace: true });
}
export const pushNewAudienceFromCopy = (id: number): void =>
  navigation.navigate(`${buildAgentNewUrl()}&copy=${id}`);
