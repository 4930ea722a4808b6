import { memo, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useOneTabStop } from '@/design/controls/group';
import { useOnLayout } from '@/design/controls/layout-event';
import type { MessageFeed } from '../model/message-feed';
import { activeTurn, buildOutline, outlineWindow, rowsThatFit, type OutlineTurn } from './outline';
import styles from './outline.module.css';
import type { VisibleRows } from './visible-rows';

const PAUSE_MS = 400;

/** The chat's turns, built anew at most every 400 ms however fast an answer grows. */
function useOutline(feed: MessageFeed): OutlineTurn[] {
  const [held, setHeld] = useState(() => ({ feed, turns: buildOutline(feed.read()) }));
  useEffect(() => {
    let builtAt = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const build = () => {
      timer = undefined;
      builtAt = Date.now();
      setHeld({ feed, turns: buildOutline(feed.read()) });
    };
    const soon = () => {
      const wait = builtAt + PAUSE_MS - Date.now();
      if (wait <= 0) build();
      else timer ??= setTimeout(build, wait);
    };
    build();
    const stop = feed.subscribe(soon);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [feed]);
  return held.feed === feed ? held.turns : [];
}

interface ChatOutlineRailProps {
  feed: MessageFeed;
  visible: VisibleRows;
  onPressTurn(messageId: string): void;
}

/** A bar for each question: where the reader is in a long chat, and the way to another place. */
export const ChatOutlineRail = memo(function ChatOutlineRail({
  feed,
  visible,
  onPressTurn,
}: ChatOutlineRailProps) {
  const turns = useOutline(feed);
  const active = useStore(visible, ({ ids }) => activeTurn(turns, ids));
  const [height, setHeight] = useState(0);
  const [hovered, setHovered] = useState<number | null>(null);
  const rail = useRef<HTMLElement>(null);
  useOnLayout(rail, (event) => setHeight(Math.round(event.nativeEvent.layout.height)));
  const keys = useOneTabStop(rail);
  const { from, to } = outlineWindow(turns.length, active, rowsThatFit(height));
  const leave = (row: number) => setHovered((now) => (now === row ? null : now));
  return (
    // The bars are the controls; the rail only passes the focus on.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <nav ref={rail} className={styles.rail} aria-label="对话大纲" {...keys}>
      {turns.slice(from, to).map((turn, at) => {
        const row = from + at;
        return (
          <button
            key={turn.key}
            type="button"
            className={styles.turn}
            aria-label={`跳转到：${turn.question}`}
            aria-current={row === active || undefined}
            onClick={() => onPressTurn(turn.key)}
            onPointerEnter={() => setHovered(row)}
            onPointerLeave={() => leave(row)}
            onFocus={() => setHovered(row)}
            onBlur={() => leave(row)}
          >
            <i />
            {row === hovered ? (
              <span className={styles.preview}>
                <strong>{turn.question}</strong>
                <span>{turn.answer || '暂无回答'}</span>
              </span>
            ) : null}
          </button>
        );
      })}
    </nav>
  );
});
