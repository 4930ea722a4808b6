import { createContext, useContext } from 'react';
import type { CardActions } from '../cards/props';
import type { OutreachWorkbenchViewProps } from '../board/props';

/** What the parts of the board share besides its store. */
export interface BoardPlace extends OutreachWorkbenchViewProps {
  isReadOnly: (agentId: number) => boolean;
  /** The user's own; an administrator may also operate those of others. */
  isOwn: (agentId: number) => boolean;
  /** Companies are being looked for, or planned. */
  isPlanning: (agentId: number) => boolean;
  /** Of one's own assistants. */
  actions: CardActions;
  /** Of assistants that are another's, whom an administrator may operate. */
  actionsForOthers: CardActions;
  isNarrow: boolean;
}
const Context = createContext<BoardPlace | null>(null);
export const BoardPlaceProvider = Context.Provider;
export function useBoardPlace(): BoardPlace {
  const place = useContext(Context);
  if (!place) throw new Error('useBoardPlace must be used within BoardPlaceProvider');
  return place;
}
