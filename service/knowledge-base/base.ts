import { HttpError } from '../core/responses';
import type { World } from '../core/world';
import type { KnowledgeBase } from './records';
import { knowledgeBases } from './seed';

/** What a company is called that has uploaded files and no web site. */
export const UNNAMED = '我的企业';

export const baseOf = (world: World, owner: string): KnowledgeBase | undefined =>
  world.get(knowledgeBases).find(({ user_id }) => user_id === owner);

/** Whether there is one that can be asked. */
export const hasKnowledgeBase = (world: World, owner: string): boolean =>
  baseOf(world, owner)?.ready === true;

export function neededBase(world: World, owner: string): KnowledgeBase {
  const base = baseOf(world, owner);
  if (!base) throw new HttpError(400, '还没有企业档案，请先建立企业档案', 52141, { reason: 'kb_no_binding' });
  return base;
}
