import { X } from 'lucide-react';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { useSharingContext } from '@/team/sharing/store';
import styles from './phone.module.css';

/** Counts the messages being picked, and ends it: the bar below has no room for either. */
export function PickingHeader() {
  const shell = navigationContext.useStoreApi();
  const count = useNavigationContext((state) => state.selectedMessages.length);
  const isForFavorite = useNavigationContext((state) => state.chatFavoriteMode);
  const isForShare = useSharingContext((state) => state.chatSharingMode);
  const setSharing = useSharingContext((state) => state.setChatSharingMode);
  if (!isForFavorite && !isForShare) return null;
  const end = () => {
    const { setChatFavoriteMode, setSelectedMessages } = shell.getState();
    setSharing(false);
    setChatFavoriteMode(false);
    setSelectedMessages([]);
  };
  return (
    <div className={styles.picking} role="status">
      <button type="button" aria-label="取消选择" onClick={end}>
        <X size={18} aria-hidden />
      </button>
      已选择{count}条消息
    </div>
  );
}
