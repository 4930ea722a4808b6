import { Suspense, useCallback, useEffect, useState, type ReactNode, type RefObject } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { laterPart } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { whenIdle } from '@/conversation/messages/idle';
import type { MessageListHandle } from './list/ChatMessagesFlatList';
import { createVisibleRows } from './list/visible-rows';
import type { WindowFlags } from './model/flags';
import type { MessageSource } from './model/message-source';
import { FailedMessages, FirstQuestion, LoadingMessages } from './WindowNotice';

/** Contains all code for rendering answers. Not part of the first screen; preloaded for the first message. */
const ChatMessagesFlatList = lazyPart(
  async () => (await import('./list/ChatMessagesFlatList')).ChatMessagesFlatList,
);
const ChatOutlineRail = laterPart(async () => (await import('./list/ChatOutlineRail')).ChatOutlineRail);

interface MessageAreaProps {
  source: MessageSource;
  flags: WindowFlags;
  isGenerating: boolean;
  list: RefObject<MessageListHandle | null>;
  /** Shown in a chat without messages. */
  children: ReactNode;
}

/** Shows the messages, or a loading, error or empty state. */
export function MessageArea(props: MessageAreaProps) {
  const { source, flags, isGenerating, list, children } = props;
  const { key, feed, phase, retry } = source;
  const [visible] = useState(createVisibleRows);
  const scrollToTurn = useCallback((id: string) => list.current?.scrollToMessage(id), [list]);
  useEffect(() => {
    if (phase !== 'loading')
      return whenIdle(() => void ChatMessagesFlatList.preload(), { timeoutMs: 3000, fallbackDelayMs: 1000 });
    void ChatMessagesFlatList.preload();
    return undefined;
  }, [phase]);
  if (phase === 'loading') return <LoadingMessages key={key} />;
  // Elsewhere a new chat replaces a deleted one; embedded chats and favourites show this notice.
  if (source.isDeleted) return <EmptyNotice text="该对话已不存在，可能已被删除" />;
  if (phase === 'failed') return <FailedMessages onRetry={retry} />;
  if (phase === 'empty') return children;
  const { above, below, left, right } = flags.room;
  return (
    <Suspense fallback={<FirstQuestion feed={feed} isAnswering={isGenerating} room={flags.room} />}>
      <ChatMessagesFlatList
        key={key}
        sourceKey={key}
        ref={list}
        feed={feed}
        isGenerating={isGenerating}
        roomAbove={above}
        roomBelow={below}
        roomLeft={left}
        roomRight={right}
        visible={visible}
      />
      {flags.showOutline ? (
        <ChatOutlineRail feed={feed} visible={visible} onPressTurn={scrollToTurn} />
      ) : null}
    </Suspense>
  );
}
