import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import type { WorkbenchBoard } from './create-board';
import type { BoardState } from './state';

const Context = createContext<WorkbenchBoard | null>(null);
export const BoardProvider = Context.Provider;

export function useBoard(): WorkbenchBoard {
  const board = useContext(Context);
  if (!board) throw new Error('useBoard must be used within BoardProvider');
  return board;
}
export const useBoardState = <Selected>(select: (state: BoardState) => Selected): Selected =>
  useStore(useBoard().store, select);
