import { useEffect } from 'react';
import { useEndSelection } from '@/team/sharing/store';

/** Clears the message selection when the message source changes. Returns a function that clears it earlier. */
export function useResetSelection(isActive: boolean, sourceKey: string): () => void {
  const endSelection = useEndSelection();
  useEffect(() => {
    if (isActive) endSelection();
  }, [endSelection, isActive, sourceKey]);
  return endSelection;
}
