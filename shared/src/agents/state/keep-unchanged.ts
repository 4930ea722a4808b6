import { replaceEqualDeep } from '@tanstack/query-core';

/** Returns the newly read agents. Unchanged ones keep their identity, so that their rows do not re-render. */
export function keepUnchanged<Agent extends { id: number }>(
  current: readonly Agent[],
  next: readonly Agent[],
): Agent[] {
  const currentById = new Map(current.map((agent) => [agent.id, agent]));
  return next.map((agent) => replaceEqualDeep(currentById.get(agent.id), agent));
}
