import { RightTopCircle } from '@/design/icons';
import { navigationContext } from '@/navigation/navigation-context';
import { buildChatRoute } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import styles from './window.module.css';

interface CasePreviewReuseFloatingBarProps {
  isPhone: boolean;
  /** Set for an example ("case"): puts its question into the text box. */
  onReuse: (() => void) | undefined;
  /** The shared chat; null for guests. Its owner continues in it, other users start a new one. */
  chatId: number | null;
}

/** Floating button: over an example it reuses its question, over a shared chat it leads to the user's own chats. */
export function CasePreviewReuseFloatingBar({ isPhone, onReuse, chatId }: CasePreviewReuseFloatingBarProps) {
  const navigationStore = navigationContext.useStoreApi();
  const openChat = () => {
    const { chatListLoaded, conversations } = navigationStore.getState();
    // If the chat list is not loaded yet, the chat page decides.
    const isForeign = chatListLoaded && !conversations.some(({ id }) => id === chatId);
    navigation.navigate(buildChatRoute(isForeign ? null : chatId));
  };
  return (
    <button
      type="button"
      className={styles.caseBar}
      data-glass={!isPhone || undefined}
      onClick={onReuse ?? openChat}
    >
      <RightTopCircle size={16} color="currentColor" />
      {onReuse ? '做同款' : '去对话'}
    </button>
  );
}
