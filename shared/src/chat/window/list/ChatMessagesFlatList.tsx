import { useVirtualizer } from '@tanstack/react-virtual';
import { ArrowDown } from 'lucide-react';
import { memo, useCallback, useImperativeHandle, useRef, type CSSProperties, type Ref } from 'react';
import { isEditableTarget } from '@/design/controls/input/is-editable-target';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { MessageBubble } from '../bubble/MessageBubble';
import { useFeed, type MessageFeed } from '../model/message-feed';
import { useKeepPlace, useKeptPlace } from './kept-place';
import styles from './list.module.css';
import { useFollowEnd } from './use-follow-end';
import { useKeptLine } from './use-kept-line';
import { useMarking } from './use-marking';
import { useRowsToDraw } from './use-rows-to-draw';
import { useVisibleRows } from './use-visible-rows';
import type { VisibleRows } from './visible-rows';

const GAP = 16;
const ESTIMATED_ROW = 180;

const all = (messages: readonly ChatMessage[]) => messages;
const idsOf = (messages: readonly ChatMessage[], former: readonly MessageId[] = []): readonly MessageId[] =>
  messages.length === former.length && messages.every(({ id }, at) => id === former[at])
    ? former
    : messages.map(({ id }) => id);

export interface MessageListHandle {
  scrollToNewest(behavior?: 'auto' | 'smooth'): void;
  /** Brings the message to the middle of the view, and the focus with it; one that is not in the list changes nothing. */
  scrollToMessage(id: MessageId): void;
}
interface ChatMessagesFlatListProps {
  /** Names the chat or group whose messages these are. */
  place: string;
  feed: MessageFeed;
  isGenerating: boolean;
  scrollEnabled: boolean;
  /** Free room around the messages, in px. */
  roomAbove: number;
  roomBelow: number;
  roomLeft: number;
  roomRight: number;
  visible: VisibleRows;
  ref: Ref<MessageListHandle>;
}

/**
 * The messages near the view. A reader at the newest end stays there while an answer grows; one who has scrolled up
 * keeps every line where it is.
 */
export const ChatMessagesFlatList = memo(function ChatMessagesFlatList(props: ChatMessagesFlatListProps) {
  const { place, feed, isGenerating, scrollEnabled, roomAbove, roomBelow, visible, ref } = props;
  const messages = useFeed(feed, all);
  const ids = useFeed(feed, idsOf);
  const box = useRef<HTMLDivElement>(null);
  const kept = useKeptPlace(place, ids.at(-1));
  const isMarking = useMarking(box);
  const list = useVirtualizer<HTMLDivElement, Element>({
    count: ids.length,
    getScrollElement: () => box.current,
    estimateSize: () => ESTIMATED_ROW,
    getItemKey: useCallback((index: number) => String(ids[index] ?? index), [ids]),
    initialOffset: (instance) => kept?.offset ?? (instance as { getTotalSize(): number }).getTotalSize(),
    ...(kept && { initialMeasurementsCache: kept.rows }),
    overscan: 4,
    rangeExtractor: useRowsToDraw(box),
    gap: GAP,
    paddingStart: roomAbove + GAP,
    paddingEnd: roomBelow,
    anchorTo: 'end',
    followOnAppend: true,
    // It is never at the end then, and follows nothing.
    scrollEndThreshold: isMarking ? -1 : AT_END,
    directDomUpdates: true,
    directDomUpdatesMode: 'position',
  });
  const { isFarAway, leaveEnd } = useFollowEnd(list, box, {
    roomBelow,
    newest: messages.at(-1),
    startsAtEnd: !kept,
    isMarking,
  });
  useKeptLine(list, box);
  useKeepPlace(place, ids.at(-1), list, box);
  useVisibleRows(visible, list, box, ids);
  useImperativeHandle(
    ref,
    () => ({
      scrollToNewest: (behavior = 'auto') => list.scrollToEnd({ behavior }),
      scrollToMessage(id) {
        const index = ids.findIndex((other) => String(other) === String(id));
        if (index < 0) return;
        leaveEnd();
        list.scrollToIndex(index, { align: 'center' });
        // The reader goes on there, once it is drawn.
        setTimeout(() => {
          const row = box.current?.querySelector<HTMLElement>(`[data-index="${index}"] article`);
          row?.focus({ preventScroll: true });
        }, 50);
      },
    }),
    [list, ids, leaveEnd],
  );

  const latestAnswer = messages.findLastIndex(({ type }) => type === 'SYSTEM');
  return (
    <div className={styles.view}>
      {/* The keys that scroll are its own. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions */}
      <div
        ref={box}
        className={styles.scroller}
        style={{
          overflowY: scrollEnabled ? 'auto' : 'hidden',
          paddingLeft: props.roomLeft,
          // What the tab key reaches comes out from under header and composer.
          scrollPaddingTop: roomAbove,
          scrollPaddingBottom: roomBelow,
        }}
        // A long chat is scrolled by keyboard too.
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
        tabIndex={0}
        role="log"
        aria-label="消息"
        aria-live="off"
        data-sw-ring="inset"
        onKeyDown={(event) => {
          // By itself the view would move to where the end was, and a growing answer would leave it behind.
          if (event.key !== 'End' || event.shiftKey || isEditableTarget(event.target)) return;
          event.preventDefault();
          list.scrollToEnd();
        }}
      >
        <div
          ref={list.containerRef}
          className={styles.content}
          // As wide as without a scrollbar: the text ends where the composer does, and stays there when the bar appears.
          style={
            {
              '--row-width': `calc(100cqw - ${props.roomLeft}px)`,
              '--room-right': `${props.roomRight}px`,
            } as CSSProperties
          }
        >
          {list.getVirtualItems().map(({ key, index }) => {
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
                    isLatestAssistant={index === latestAnswer}
                  />
                </div>
              </div>
            );
          })}
        </div>
      </div>
      {isFarAway ? (
        <button
          type="button"
          className={styles.toNewest}
          aria-label="回到最新消息"
          onClick={() => {
            // The button goes; the keyboard goes on in what it led to.
            box.current?.focus({ preventScroll: true });
            list.scrollToEnd();
          }}
        >
          <ArrowDown size={18} aria-hidden />
        </button>
      ) : null}
    </div>
  );
});
