import { RightTopCircle } from '@/design/icons';
import { navigationContext } from '@/navigation/navigation-context';
import { buildChatRoute } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import styles from './window.module.css';

interface CasePreviewReuseFloatingBarProps {
  isPhone: boolean;
  onReuse: (() => void) | undefined;
  /** The chat that was shared. Whoever it belongs to goes on in it, everybody else in a new one. */
  chatId: number | null;
}

/** Floats over a shared chat: the way from reading to asking. */
export function CasePreviewReuseFloatingBar({ isPhone, onReuse, chatId }: CasePreviewReuseFloatingBarProps) {
  const shell = navigationContext.useStoreApi();
  const goOn = () => {
    const { chatListLoaded, conversations } = shell.getState();
    // A list that is yet to be read decides by itself.
    const isForeign = chatListLoaded && !conversations.some(({ id }) => id === chatId);
    navigation.navigate(buildChatRoute(isForeign ? null : chatId));
  };
  return (
    <button
      type="button"
      className={styles.caseBar}
      data-glass={!isPhone || undefined}
      onClick={onReuse ?? goOn}
    >
      <RightTopCircle size={16} color="currentColor" />
      {onReuse ? '做同款' : '去对话'}
    </button>
  );
}
