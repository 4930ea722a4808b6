import { useCallback, useEffect } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalSharingStore } from '@/team/sharing/store';

/** Picked messages belong to one list: leaving it ends both ways of picking. Gives the way to end them earlier. */
export function usePickingEnd(isActive: boolean, sourceKey: string): () => void {
  const navigation = navigationContext.useStoreApi();
  const sharing = useOptionalSharingStore();
  const endPicking = useCallback(() => {
    const { setChatFavoriteMode, setSelectedMessages } = navigation.getState();
    setChatFavoriteMode(false);
    setSelectedMessages([]);
    sharing?.getState().setChatSharingMode(false);
  }, [navigation, sharing]);
  useEffect(() => {
    if (isActive) endPicking();
  }, [endPicking, isActive, sourceKey]);
  return endPicking;
}
