import type { World } from '../../core';
import { revisionScript } from '../../outreach/pool/revise-plan';
import type { ChatRecord } from '../records';
import { askingForSentences } from '../scripts/offer';

/** The script of a chat about the plan of one company; undefined for other chats. */
export const planScript = (world: World, { revises }: ChatRecord) =>
  revises?.startsWith('mission ') ? askingForSentences('plan', revisionScript(world, revises)) : undefined;
