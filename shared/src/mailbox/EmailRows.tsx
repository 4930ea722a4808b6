import { useVirtualizer } from '@tanstack/react-virtual';
import { useCallback, useEffect, useLayoutEffect, useRef, type KeyboardEvent, type TouchEvent } from 'react';
import { useOneTabStop } from '@/design/controls/group';
import { Spinner } from '@/design/controls/loading';
import { Button } from '@/design/controls/button';
import { EmailRow } from './EmailRow';
import styles from './list.module.css';
import type { ListProgress } from './folder-loader';
import type { EmailMessage } from './types';
import { useMailActions } from './use-mails';

const ROW_HEIGHT = 72;
/** The distance of a pull-to-refresh gesture in pixels. */
const PULL_DISTANCE = 64;

interface EmailRowsProps extends Pick<ListProgress, 'busy' | 'ended'> {
  mails: readonly EmailMessage[];
  openId: EmailMessage['id'] | null;
  hasFailed: boolean;
  onOpen: (mail: EmailMessage) => unknown;
}

/** The mails of a folder, newest first. Loads older mails near the end of the list. */
export function EmailRows({ mails: rows, openId, hasFailed, busy, ended, onOpen }: EmailRowsProps) {
  const { loadNextPage, refresh, listScroll } = useMailActions();
  const scroller = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLUListElement>(null);
  const pulledFrom = useRef<number | null>(null);
  const keys = useOneTabStop(list);
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => ROW_HEIGHT,
    // Stable: a new function would recompute the layout of all rows.
    getItemKey: useCallback((index: number) => String(rows[index]?.uid), [rows]),
    overscan: 6,
    initialOffset: () => listScroll.top,
  });

  // Keeps the visible rows in place when new mails are added above them.
  const previousRows = useRef(rows);
  useLayoutEffect(() => {
    const [box, old] = [scroller.current, previousRows.current];
    previousRows.current = rows;
    if (!box?.scrollTop) return;
    const firstIndex = Math.floor(box.scrollTop / ROW_HEIGHT);
    const newIndex = rows.findIndex(({ uid }) => uid === old[firstIndex]?.uid);
    if (newIndex > firstIndex) box.scrollTop += (newIndex - firstIndex) * ROW_HEIGHT;
  }, [rows]);

  const loadNearEnd = () => {
    const box = scroller.current;
    if (!box || hasFailed || box.clientHeight === 0) return;
    if (box.scrollHeight - box.scrollTop - box.clientHeight <= box.clientHeight / 10) void loadNextPage();
  };
  // Also needed for short folders, which never scroll.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- when the rows change or a load ends
  useEffect(loadNearEnd, [rows.length, busy]);

  const moveByRow = (event: KeyboardEvent<HTMLElement>) => {
    const isDown = event.key === 'ArrowDown';
    if (!isDown && event.key !== 'ArrowUp') return keys.onKeyDown(event);
    event.preventDefault();
    const row = (event.target as Element).closest('li');
    const next = isDown ? row?.nextElementSibling : row?.previousElementSibling;
    next?.querySelector('button')?.focus();
  };
  const refreshOnPull = ({ changedTouches }: TouchEvent) => {
    const distance = (changedTouches[0]?.clientY ?? 0) - (pulledFrom.current ?? Infinity);
    if (distance > PULL_DISTANCE) void refresh();
  };
  return (
    <div
      ref={scroller}
      className={styles.scroller}
      onScroll={({ currentTarget }) => {
        listScroll.top = currentTarget.scrollTop;
        loadNearEnd();
      }}
      onTouchStart={({ touches }) => {
        pulledFrom.current = scroller.current?.scrollTop ? null : (touches[0]?.clientY ?? null);
      }}
      onTouchEnd={refreshOnPull}
    >
      {/* The rows are the controls; the list only moves the focus between them. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions */}
      <ul
        ref={list}
        aria-label="邮件"
        className={styles.rows}
        style={{ height: virtual.getTotalSize() }}
        {...keys}
        onKeyDown={moveByRow}
      >
        {virtual.getVirtualItems().map(({ key, index, start }) => {
          const mail = rows[index];
          return mail ? (
            <EmailRow
              key={key}
              mail={mail}
              isOpen={mail.id === openId}
              onOpen={onOpen}
              style={{ translate: `0 ${start}px` }}
            />
          ) : null;
        })}
      </ul>
      <div className={styles.foot} role="status">
        {busy === 'next' ? <Spinner size={18} /> : null}
        {hasFailed && !busy ? (
          <Button size="small" tone="quiet" onClick={() => void loadNextPage()}>
            加载失败，点击重试
          </Button>
        ) : null}
        {ended ? '没有更多邮件了' : null}
      </div>
    </div>
  );
}
