import type { World } from '../../core';
import { revisionScript } from '../../outreach/pool/revise-plan';
import type { ChatRecord } from '../records';

/** The script of a chat about the plan of one company; undefined for other chats. */
export const planScript = (world: World, { revises }: ChatRecord) =>
  revises?.startsWith('mission ') ? revisionScript(world, revises) : undefined;
