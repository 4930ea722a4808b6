import { useVirtualizer } from '@tanstack/react-virtual';
import { memo, useCallback, useImperativeHandle, useLayoutEffect, useRef, useState, type Ref } from 'react';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage, MessageId } from '../../types';
import { MessageBubble } from '../bubble/MessageBubble';
import { useFeed, type MessageFeed } from '../model/message-feed';
import styles from './list.module.css';
import { useVisibleRows, type VisibleRows } from './visible-rows';

const GAP = 16;
const ESTIMATED_ROW = 180;
const all = (messages: readonly ChatMessage[]) => messages;

export interface MessageListHandle {
  scrollToNewest(behavior?: 'auto' | 'smooth'): void;
  /** Brings the message to the middle of the view; false when it is not in the list. */
  scrollToMessage(id: MessageId): boolean;
}
interface MessageListProps {
  feed: MessageFeed;
  isGenerating: boolean;
  scrollEnabled: boolean;
  /** Free room around the messages, in px. */
  roomAbove: number;
  roomBelow: number;
  roomLeft: number;
  visible: VisibleRows;
  ref: Ref<MessageListHandle>;
}

/**
 * The messages near the view. A reader at the newest end stays there while an answer grows and the composer changes
 * its height; one who has scrolled up keeps every line where it is.
 */
export const MessageList = memo(function MessageList({
  feed,
  isGenerating,
  scrollEnabled,
  roomAbove,
  roomBelow,
  roomLeft,
  visible,
  ref,
}: MessageListProps) {
  const messages = useFeed(feed, all);
  const box = useRef<HTMLDivElement>(null);
  const [isAtEnd, setAtEnd] = useState(true);
  const current = useRef(messages);
  current.current = messages;
  const list = useVirtualizer({
    count: messages.length,
    getScrollElement: () => box.current,
    estimateSize: () => ESTIMATED_ROW,
    getItemKey: useCallback((index: number) => String(current.current[index]?.id ?? index), []),
    overscan: 4,
    gap: GAP,
    paddingStart: roomAbove + GAP,
    paddingEnd: roomBelow,
    anchorTo: 'end',
    followOnAppend: true,
    scrollEndThreshold: AT_END,
    directDomUpdates: true,
    directDomUpdatesMode: 'position',
  });
  const rows = list.getVirtualItems();
  const latestAnswer = messages.findLastIndex(({ type }) => type === 'SYSTEM');

  useImperativeHandle(ref, () => ({
    scrollToNewest: (behavior = 'auto') => list.scrollToEnd({ behavior }),
    scrollToMessage(id) {
      const index = current.current.findIndex((message) => String(message.id) === String(id));
      if (index >= 0) list.scrollToIndex(index, { align: 'center' });
      return index >= 0;
    },
  }));

  // What the user has just sent is always shown, wherever they were reading.
  const newest = messages.at(-1);
  const sent = newest?.waiting ? newest.id : null;
  useLayoutEffect(() => {
    if (sent !== null) list.scrollToEnd();
  }, [list, sent]);

  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    list.scrollToEnd();
    let height = view.clientHeight;
    let stays = true;
    const note = () => {
      stays = list.getDistanceFromEnd() <= AT_END;
      setAtEnd(stays);
    };
    // A smaller view would cut off the newest lines.
    const observer = new ResizeObserver(() => {
      if (view.clientHeight === height) return;
      height = view.clientHeight;
      if (stays) list.scrollToEnd();
    });
    view.addEventListener('scroll', note, { passive: true });
    observer.observe(view);
    return () => {
      view.removeEventListener('scroll', note);
      observer.disconnect();
    };
  }, [list]);

  const wasAtEnd = useRef(true);
  useLayoutEffect(() => {
    if (wasAtEnd.current) list.scrollToEnd();
  }, [list, roomBelow]);
  useLayoutEffect(() => {
    wasAtEnd.current = isAtEnd;
  }, [isAtEnd]);

  useVisibleRows(visible, list, box, rows, current);

  return (
    <div
      ref={box}
      className={styles.scroller}
      style={{ overflowY: scrollEnabled ? 'auto' : 'hidden', paddingLeft: roomLeft }}
      // A long chat is scrolled by keyboard too.
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
      tabIndex={0}
      role="log"
      aria-label="消息"
      aria-live="off"
      data-sw-ring="none"
    >
      <div ref={list.containerRef} className={styles.content}>
        {rows.map(({ key, index }) => {
          const message = messages[index];
          if (!message) return null;
          const isLast = index === messages.length - 1;
          return (
            <div key={key} ref={list.measureElement} data-index={index} className={styles.row}>
              <div className={styles.column}>
                <MessageBubble
                  message={message}
                  isLast={isLast}
                  isGenerating={isLast && isGenerating}
                  isAtBottom={isLast && isAtEnd}
                  // Only rows near the view are drawn, and they are drawn whole: one that grew on arrival would move
                  // the text under the reader's eyes.
                  isInViewport
                  isLatestAssistant={index === latestAnswer}
                />
              </div>
            </div>
          );
        })}
      </div>
    </div>
  );
});
