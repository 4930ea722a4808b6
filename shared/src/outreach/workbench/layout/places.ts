import { createContext, useContext } from 'react';
import type { CardActions } from '../cards/props';
import type { OutreachWorkbenchViewProps } from '../board/props';

/** What all cards share. It changes seldom, so that they are not drawn with everything else. */
export interface CardPlace {
  isReadOnly: (agentId: number) => boolean;
  /** The user's own; an administrator may also operate those of others. */
  isOwn: (agentId: number) => boolean;
  /** Of one's own assistants. */
  actions: CardActions;
  /** Of assistants that are another's, whom an administrator may operate. */
  actionsForOthers: CardActions;
  selectedCompanyId: number | null;
}
const Cards = createContext<CardPlace | null>(null);
export const CardPlaceProvider = Cards.Provider;

/** What the parts of the board share besides its store. */
interface BoardPlace extends OutreachWorkbenchViewProps {
  isReadOnly: (agentId: number) => boolean;
  /** Only an assistant's owner sets it up. */
  isOwn: (agentId: number) => boolean;
  /** Companies are being looked for, or planned. */
  isPlanning: (agentId: number) => boolean;
  isNarrow: boolean;
}
const Context = createContext<BoardPlace | null>(null);
export const BoardPlaceProvider = Context.Provider;
export function useBoardPlace(): BoardPlace {
  const place = useContext(Context);
  if (!place) throw new Error('useBoardPlace must be used within BoardPlaceProvider');
  return place;
}
export function useCardPlace(): CardPlace {
  const place = useContext(Cards);
  if (!place) throw new Error('useCardPlace must be used within CardPlaceProvider');
  return place;
}
