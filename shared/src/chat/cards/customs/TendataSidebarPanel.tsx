import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import type { ChatMessage, MessageId, TendataMessageAction } from '@/conversation/types';
import { useKeptScroll } from '../panel/kept-scroll';
import styles from './customs.module.css';
import { useLiveTendataAction } from './live-action';
import { TendataRecordAction } from './TendataRecordAction';

interface Props {
  messageId: MessageId;
  chatId: number;
  message: ChatMessage | undefined;
  /** The chat's messages are still on their way, or its answer is: records may yet come. */
  isRunning: boolean;
  initialAction?: TendataMessageAction | undefined;
}

/** The customs records of one answer; they follow it while it is written. */
export function TendataSidebarPanel({ messageId, chatId, message, isRunning, initialAction }: Props) {
  const action = useLiveTendataAction(messageId, chatId, message, initialAction);
  const scroller = useKeptScroll();
  if (!action?.record.length && !action?.record_size?.length) {
    return isRunning ? (
      <LoadingComponent isModal={false} displayText="海关数据加载中..." />
    ) : (
      <EmptyNotice text="暂无海关数据" />
    );
  }
  return (
    <div ref={scroller} className={styles.panel}>
      <TendataRecordAction record={action.record} recordSize={action.record_size} isRunning={isRunning} />
    </div>
  );
}
