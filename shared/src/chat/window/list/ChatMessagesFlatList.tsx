import { useVirtualizer } from '@tanstack/react-virtual';
import { ArrowDown } from 'lucide-react';
import {
  memo,
  useCallback,
  useEffect,
  useImperativeHandle,
  useRef,
  type CSSProperties,
  type Ref,
} from 'react';
import { isEditableTarget } from '@/design/controls/input/is-editable-target';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import { ChatContext, useChatContext } from '@/conversation/chat-context';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { isTouchOnly } from '@/platform/platform';
import { MessageBubble } from '../bubble/MessageBubble';
import { useFeed, type MessageFeed } from '../model/message-feed';
import { useSaveScrollPosition, useSavedScrollPosition } from './scroll-position';
import styles from './list.module.css';
import { useFollowEnd } from './use-follow-end';
import { useKeepLineInPlace } from './use-keep-line-in-place';
import { useIsSelectingText } from './use-is-selecting-text';
import { useRenderedRows } from './use-rendered-rows';
import { useUpdateVisibleRows } from './use-update-visible-rows';
import { useWatchFailedMessages } from './use-watch-failed-messages';
import type { VisibleRows } from './visible-rows';

const GAP = 16;
const ESTIMATED_ROW = 180;

const all = (messages: readonly ChatMessage[]) => messages;
const idsOf = (messages: readonly ChatMessage[], previous: readonly MessageId[] = []): readonly MessageId[] =>
  messages.length === previous.length && messages.every(({ id }, index) => id === previous[index])
    ? previous
    : messages.map(({ id }) => id);

export interface MessageListHandle {
  scrollToNewest(behavior?: 'auto' | 'smooth'): void;
  /** Scrolls a message to the middle and focuses it; does nothing if it is not in the list. */
  scrollToMessage(id: MessageId): void;
}
interface ChatMessagesFlatListProps {
  /** Identifies the chat or group. */
  sourceKey: string;
  feed: MessageFeed;
  isGenerating: boolean;
  /** Free space around the messages, in px. */
  roomAbove: number;
  roomBelow: number;
  roomLeft: number;
  roomRight: number;
  visible: VisibleRows;
  ref: Ref<MessageListHandle>;
}

/**
 * Virtual list of the messages. Follows a growing answer while the user is at the end; otherwise visible
 * lines stay in place.
 */
export const ChatMessagesFlatList = memo(function ChatMessagesFlatList(props: ChatMessagesFlatListProps) {
  const { sourceKey, feed, isGenerating, roomAbove, roomBelow, visible, ref } = props;
  const chat = ChatContext.useStoreApi();
  const messages = useFeed(feed, all);
  const ids = useFeed(feed, idsOf);
  const box = useRef<HTMLDivElement>(null);
  const savedPosition = useSavedScrollPosition(sourceKey, ids.at(-1));
  const isSelectingText = useIsSelectingText(box);
  const list = useVirtualizer<HTMLDivElement, Element>({
    count: ids.length,
    getScrollElement: () => box.current,
    estimateSize: () => ESTIMATED_ROW,
    getItemKey: useCallback((index: number) => String(ids[index] ?? index), [ids]),
    initialOffset: (instance) =>
      savedPosition?.offset ?? (instance as { getTotalSize(): number }).getTotalSize(),
    ...(savedPosition && { initialMeasurementsCache: savedPosition.rows }),
    overscan: 4,
    rangeExtractor: useRenderedRows(box),
    gap: GAP,
    paddingStart: roomAbove + GAP,
    paddingEnd: roomBelow,
    anchorTo: 'end',
    followOnAppend: true,
    // A negative threshold disables following.
    scrollEndThreshold: isSelectingText ? -1 : AT_END,
    directDomUpdates: true,
    directDomUpdatesMode: 'position',
  });
  const { isFarAway, stopFollowing } = useFollowEnd(list, box, {
    roomBelow,
    newest: messages.at(-1),
    startsAtEnd: !savedPosition,
    isSelectingText,
  });
  useKeepLineInPlace(list, box);
  useSaveScrollPosition(sourceKey, ids.at(-1), list, box);
  useUpdateVisibleRows(visible, list, box, ids);
  useWatchFailedMessages();
  const reportToReveal = useChatContext((state) => state.reportToReveal);
  const revealed = reportToReveal
    ? messages.findIndex(({ report_key }) => report_key === reportToReveal)
    : -1;
  useEffect(() => {
    if (revealed < 0) return;
    chat.setState({ reportToReveal: null });
    stopFollowing();
    list.scrollToIndex(revealed, { align: 'start' });
  }, [chat, list, revealed, stopFollowing]);
  useImperativeHandle(
    ref,
    () => ({
      scrollToNewest: (behavior = 'auto') => list.scrollToEnd({ behavior }),
      scrollToMessage(id) {
        const index = ids.findIndex((other) => String(other) === String(id));
        if (index < 0) return;
        stopFollowing();
        list.scrollToIndex(index, { align: 'center' });
        // Focuses the message after it has been rendered.
        setTimeout(() => {
          const row = box.current?.querySelector<HTMLElement>(`[data-index="${index}"] article`);
          row?.focus({ preventScroll: true });
        }, 50);
      },
    }),
    [list, ids, stopFollowing],
  );

  const latestAnswer = messages.findLastIndex(({ type }) => type === 'SYSTEM');
  return (
    <div className={styles.view}>
      {/* The handlers only adjust scrolling and focus. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div
        ref={box}
        className={styles.scroller}
        style={{
          paddingLeft: props.roomLeft,
          // Focused elements are scrolled clear of header and composer.
          scrollPaddingTop: roomAbove,
          scrollPaddingBottom: roomBelow,
        }}
        // Focusable, so that it can be scrolled by keyboard.
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
        tabIndex={0}
        role="log"
        aria-label="消息"
        aria-live="off"
        data-sw-ring="inset"
        onClick={() => {
          // An input method composes only if the text box has the focus before the first key.
          const isReading = document.activeElement?.matches('article') && getSelection()?.isCollapsed;
          if (isReading && !isTouchOnly()) chat.getState().setInputFocused(true);
        }}
        onKeyDown={(event) => {
          // The browser would scroll to the end as it was at the key press, and a growing answer would move
          // it away.
          if (event.key !== 'End' || event.shiftKey || isEditableTarget(event.target)) return;
          event.preventDefault();
          list.scrollToEnd();
        }}
      >
        <div
          ref={list.containerRef}
          className={styles.content}
          // Width without the scrollbar: the text lines up with the composer, and stays there when the
          // scrollbar appears.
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
            // Moves the focus from the button, which is removed.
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
