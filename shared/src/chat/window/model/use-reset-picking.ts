import { useEffect } from 'react';
import { useEndPicking } from '@/team/sharing/store';

/** Clears the message selection when the message source changes. Returns a function that clears it earlier. */
export function useResetPicking(isActive: boolean, sourceKey: string): () => void {
  const endPicking = useEndPicking();
  useEffect(() => {
    if (isActive) endPicking();
  }, [endPicking, isActive, sourceKey]);
  return endPicking;
}
