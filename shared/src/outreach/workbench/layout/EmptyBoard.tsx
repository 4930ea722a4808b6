/*
 * Maps the reason for an empty list to a banner, a status message or a card with actions. The
 * early returns deal with the surfaces that need no action, so the card receives only the
 * remaining ones as its mode. Its handlers are left undefined when the assistant in question
 * doesn't allow the action.
 */
import { useBoard, useBoardState } from '../board/board-context';
import { useOutreachContext } from '../../store';
import { OutreachWorkbenchEmptyPoolCard } from '../banners/OutreachWorkbenchEmptyPoolCard';
import { OutreachWorkbenchStatusEmpty } from '../banners/OutreachWorkbenchStatusEmpty';
import { OutreachZeroPendingBanner } from '../banners/OutreachZeroPendingBanner';
import { buildWorkbenchAcquirePrompt } from '../model/acquire-prompt';
import type { WorkbenchEmptySurface } from '../model/empty-surface';
import { useSharedBoardProps } from './shared-props';

/**
 * The keys double as the test in `hasStatus`: a new surface with a status message needs only an
 * entry here, and the guard then admits it.
 */
const STATUS_BY_SURFACE = {
  status_empty_pending: 'pending_approval',
  status_empty_approved: 'in_progress',
  status_empty_paused: 'paused',
} as const;
/**
 * As a type guard it narrows both ways: the lookup after it is typed, and the code further down no
 * longer has to handle these surfaces.
 */
const hasStatus = (surface: WorkbenchEmptySurface): surface is keyof typeof STATUS_BY_SURFACE =>
  surface in STATUS_BY_SURFACE;

interface EmptyBoardProps {
  surface: WorkbenchEmptySurface;
  /** The assistant to which companies are added here. */
  defaultAgentId: number | null;
}

/** Replaces an empty list: explains why it is empty and offers the next step. */
export function EmptyBoard({ surface, defaultAgentId: id }: EmptyBoardProps) {
  const board = useBoard();
  const { isNarrow, isOwn, isPlanning, acquireBusy, onStartAcquire } = useSharedBoardProps();
  const data = useBoardState((state) => state.data);
  const selectedAgentId = useBoardState((state) => state.query.agentId);
  const fillPool = useOutreachContext((state) => state.fillPool);
  if (surface === 'pending_done_banner')
    return (
      <OutreachZeroPendingBanner approvedCount={data?.statusCounts['in_progress'] ?? 0} compact={isNarrow} />
    );
  if (hasStatus(surface))
    return <OutreachWorkbenchStatusEmpty status={STATUS_BY_SURFACE[surface]} compact={isNarrow} />;

  const agents = data?.agents ?? [];
  const selectedAgent = agents.find(({ agent_id }) => agent_id === selectedAgentId);
  // Takes the first description that isn't blank, from the selected assistant or otherwise from
  // all, and only from the user's own. Descriptions of "  " and " Exporters " give "Exporters"; if
  // none is left the value is undefined. A selected assistant without a description doesn't fall
  // back to the others.
  const targetProfile = (selectedAgent ? [selectedAgent] : agents)
    .filter(({ agent_id }) => isOwn(agent_id))
    .map((agent) => agent.target_profile_description?.trim())
    .find(Boolean);
  return (
    <OutreachWorkbenchEmptyPoolCard
      mode={surface}
      compact={isNarrow}
      prospectTotal={data?.prospectTotal ?? 0}
      targetProfile={targetProfile}
      replenishBusy={id !== null && isPlanning(id)}
      acquireBusy={acquireBusy}
      onClearFilters={() => void board.clearFilters()}
      onManualAdd={
        id === null ? undefined : () => board.store.setState({ dialog: { kind: 'add', agentId: id } })
      }
      onReplenish={
        id === null
          ? undefined
          : () => {
              // Checked again on click, so that an assistant that is already planning doesn't get
              // a second fill.
              if (!isPlanning(id)) void fillPool(id);
            }
      }
      // Found companies belong to the user and cost points; a colleague's assistant could not write to them.
      onStartAcquire={
        id === null || isOwn(id)
          ? () => onStartAcquire(buildWorkbenchAcquirePrompt([targetProfile]))
          : undefined
      }
    />
  );
}
