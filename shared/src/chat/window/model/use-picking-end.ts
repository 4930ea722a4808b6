import { useEffect } from 'react';
import { useEndPicking } from '@/team/sharing/store';

/** Picked messages belong to one list: leaving it ends both ways of picking. Gives the way to end them earlier. */
export function usePickingEnd(isActive: boolean, sourceKey: string): () => void {
  const endPicking = useEndPicking();
  useEffect(() => {
    if (isActive) endPicking();
  }, [endPicking, isActive, sourceKey]);
  return endPicking;
}
