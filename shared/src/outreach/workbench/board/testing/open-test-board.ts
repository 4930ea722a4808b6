import type { OutreachPoolMember } from '../../../model/member';
import { createStepDrafts } from '../../drafts/step-drafts';
import { createBatchRun } from '../batch-run';
import { createBoard } from '../create-board';
import type { WorkbenchProps } from '../state';

const drafts = createStepDrafts();
export const PROPS: WorkbenchProps = {
  agents: [],
  isReadOnly: () => false,
  readDrafts: drafts.getState,
  onOpenEmailRecords: () => {},
  onOpenProspectDetail: () => {},
  onAdjustPlan: () => {},
  onUnreadReplyCountChange: () => {},
};

type Options = Partial<Parameters<typeof createBoard>[0]>;
/** Opens a loaded board of all assistants, or of one. `now` reads its current state. */
export async function openBoard({ agentId = null, ...options }: Options = {}) {
  const board = createBoard({ agentId, batch: createBatchRun(), props: PROPS, ...options });
  await board.load();
  const now = () => board.store.getState();
  const members = () => now().data?.members ?? [];
  return { board, now, members };
}

/** The company whose first mail awaits approval; all its decisions are made on the card. */
export const awaitingMember = (members: readonly OutreachPoolMember[]) =>
  members.find(({ reviews, plan }) => !reviews?.length && plan?.kind === 'step') as OutreachPoolMember;
