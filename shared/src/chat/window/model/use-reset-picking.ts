import { useEffect } from 'react';
import { useEndSelection } from '@/team/sharing/store';

/** Clears the message selection when the message source changes. Returns a function that clears it earlier. */
export function useResetPicking(isActive: boolean, sourceKey: string): () => void {
  const endPicking = useEndSelection();
  useEffect(() => {
    if (isActive) endPicking();
  }, [endPicking, isActive, sourceKey]);
  return endPicking;
}
