import { createContext, useContext } from 'react';
import type { CardActions } from '../cards/props';
import type { OutreachWorkbenchViewProps } from '../board/props';

/** Shared by all cards. Kept apart from the board's props because it rarely changes, which saves re-renders. */
export interface SharedCardProps {
  isReadOnly: (agentId: number) => boolean;
  /** Whether the user owns the assistant. Administrators may operate others' too. */
  isOwn: (agentId: number) => boolean;
  /** Actions on the user's own assistants. */
  actions: CardActions;
  /** Actions on other users' assistants, for administrators. */
  actionsForOthers: CardActions;
  selectedCompanyId: number | null;
}
const CardContext = createContext<SharedCardProps | null>(null);
export const SharedCardPropsProvider = CardContext.Provider;

/** Props shared by the parts of the board. */
interface SharedBoardProps extends OutreachWorkbenchViewProps {
  isReadOnly: (agentId: number) => boolean;
  /** Only the owner can configure an assistant. */
  isOwn: (agentId: number) => boolean;
  /** Whether the assistant is searching for companies, planning or running a batch. */
  isPlanning: (agentId: number) => boolean;
  isNarrow: boolean;
}
const BoardContext = createContext<SharedBoardProps | null>(null);
export const SharedBoardPropsProvider = BoardContext.Provider;
export function useSharedBoardProps(): SharedBoardProps {
  const props = useContext(BoardContext);
  if (!props) throw new Error('useSharedBoardProps must be used within SharedBoardPropsProvider');
  return props;
}
export function useSharedCardProps(): SharedCardProps {
  const props = useContext(CardContext);
  if (!props) throw new Error('useSharedCardProps must be used within SharedCardPropsProvider');
  return props;
}
