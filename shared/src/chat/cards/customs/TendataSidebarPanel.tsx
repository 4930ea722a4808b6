import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import type { ChatMessage, MessageId, TendataMessageAction } from '@/conversation/types';
import { useTabScroll } from '../panel/tab-scroll';
import styles from './customs.module.css';
import { useLiveTendataAction } from './live-action';
import { TendataRounds } from './TendataRounds';

interface Props {
  messageId: MessageId;
  chatId: number;
  message: ChatMessage | null;
  /** The chat is loading or being answered, so more records may arrive. */
  isRunning: boolean;
  /** The records that the tab was opened with, for as long as the message is not loaded. */
  initialAction: TendataMessageAction | undefined;
}

/** Shows the customs records of one answer and updates them while it streams. */
export function TendataSidebarPanel({ messageId, chatId, message, isRunning, initialAction }: Props) {
  const action = useLiveTendataAction(messageId, chatId, message, initialAction);
  const scroller = useTabScroll();
  // `record_size` has an entry for each lookup. Lookups without records are shown too.
  if (!action?.record.length && !action?.record_size?.length) {
    return isRunning ? (
      <LoadingComponent isModal={false} displayText="海关数据加载中..." />
    ) : (
      <EmptyNotice text="暂无海关数据" />
    );
  }
  return (
    <div ref={scroller} className={styles.panel}>
      <TendataRounds records={action.record} sizes={action.record_size} isRunning={isRunning} />
    </div>
  );
}
