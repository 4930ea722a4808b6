import { useCallback, useState, type ReactNode, type Ref } from 'react';
import { ChatOutlineRail } from './list/ChatOutlineRail';
import { MessageList, type MessageListHandle } from './list/MessageList';
import { createVisibleRows } from './list/visible-rows';
import type { WindowFlags } from './model/flags';
import type { MessageSource } from './model/message-source';
import { FailedMessages, LoadingMessages } from './WindowNotice';

interface MessageAreaProps {
  source: MessageSource;
  flags: WindowFlags;
  isGenerating: boolean;
  scrollEnabled: boolean;
  list: Ref<MessageListHandle> & { current: MessageListHandle | null };
  /** What stands in a chat without messages. */
  children: ReactNode;
}

/** The messages, or what there is to say instead of them. */
export function MessageArea(props: MessageAreaProps) {
  const { source, flags, isGenerating, scrollEnabled, list, children } = props;
  const { key, feed, phase, retry } = source;
  const [visible] = useState(createVisibleRows);
  const jump = useCallback((id: string) => list.current?.scrollToMessage(id), [list]);
  if (phase === 'loading') return <LoadingMessages key={key} />;
  if (phase === 'failed') return <FailedMessages onRetry={retry} />;
  if (phase === 'empty') return children;
  const { above, below, left } = flags.room;
  return (
    <>
      <MessageList
        key={key}
        ref={list}
        feed={feed}
        isGenerating={isGenerating}
        scrollEnabled={scrollEnabled}
        roomAbove={above}
        roomBelow={below}
        roomLeft={left}
        visible={visible}
      />
      {flags.showOutline ? <ChatOutlineRail feed={feed} visible={visible} onPressTurn={jump} /> : null}
    </>
  );
}
