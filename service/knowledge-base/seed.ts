import { part } from '../core/world';

/** By owner. Nobody has set one up yet. */
export const knowledgeBases = part(
  'knowledge-bases',
  (): Record<string, { latestTask: { status: string } | null }> => ({}),
);
