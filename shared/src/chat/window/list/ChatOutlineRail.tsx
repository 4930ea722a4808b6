import { memo, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { OutlineRail } from '@/design/controls/outline-rail';
import type { MessageFeed } from '../model/message-feed';
import { resolveChatOutlineActiveIndex, buildChatOutlineTurns, type ChatOutlineTurn } from './outline';
import styles from './outline.module.css';
import type { VisibleRows } from './visible-rows';

const THROTTLE_MS = 400;

/** Builds the outline of the chat, at most every 400 ms while an answer grows. */
function useOutline(feed: MessageFeed): ChatOutlineTurn[] {
  const [outline, setOutline] = useState(() => ({ feed, turns: buildChatOutlineTurns(feed.read()) }));
  useEffect(() => {
    let builtAt = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const build = () => {
      timer = undefined;
      builtAt = performance.now();
      setOutline({ feed, turns: buildChatOutlineTurns(feed.read()) });
    };
    const scheduleBuild = () => {
      const wait = builtAt + THROTTLE_MS - performance.now();
      if (wait <= 0) build();
      else timer ??= setTimeout(build, wait);
    };
    build();
    const unsubscribe = feed.subscribe(scheduleBuild);
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [feed]);
  return outline.feed === feed ? outline.turns : [];
}

interface ChatOutlineRailProps {
  feed: MessageFeed;
  visible: VisibleRows;
  onPressTurn(messageId: string): void;
}

/** Outline of a long chat with one bar for each question; shows the current position and scrolls to others. */
export const ChatOutlineRail = memo(function ChatOutlineRail({
  feed,
  visible,
  onPressTurn,
}: ChatOutlineRailProps) {
  const turns = useOutline(feed);
  const active = useStore(visible, ({ ids }) => resolveChatOutlineActiveIndex(turns, ids));
  return (
    <OutlineRail
      label="对话大纲"
      side="left"
      className={styles.rail}
      items={turns}
      keyOf={({ key }) => key}
      nameOf={({ question }) => question}
      activeIndex={active}
      renderPreview={({ question, answer }) => (
        <>
          <strong className={styles.question}>{question}</strong>
          <span className={styles.answer}>{answer || '暂无回答'}</span>
        </>
      )}
      onPress={onPressTurn}
    />
  );
});
