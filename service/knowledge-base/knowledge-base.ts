import { HttpError, type World } from '../core';
import type { KnowledgeBase } from './records';
import { knowledgeBases } from './seed';

/** Default name of a company that uploaded files and has no web site. */
export const UNNAMED = '我的企业';

export const baseOf = (world: World, owner: string): KnowledgeBase | undefined =>
  world.get(knowledgeBases).find(({ user_id }) => user_id === owner);

/** Whether the user has a knowledge base that is ready for use. */
export const hasKnowledgeBase = (world: World, owner: string): boolean =>
  baseOf(world, owner)?.ready === true;

/** The user's knowledge base; throws when there is none. */
export function requireBase(world: World, owner: string): KnowledgeBase {
  const base = baseOf(world, owner);
  if (!base) throw new HttpError(400, '还没有企业档案，请先建立企业档案', 52141, { reason: 'kb_no_binding' });
  return base;
}
