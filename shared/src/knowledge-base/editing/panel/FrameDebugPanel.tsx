import { useCallback, useEffect, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { framesSnapshot } from '../frame-log';
import type { EditRow } from '../rows/row';
import styles from './frame-debug.module.css';

const LAST = 25;
const EVERY_MS = 500;
const most = (values: readonly (number | null)[]): number | null => {
  const known = values.filter((value) => value !== null);
  return known.length ? Math.max(...known) : null;
};

/** How much of the answer that is being written can be seen; `messages/MessageRow` notes it in the page. */
const shownChars = (): number =>
  Number(document.querySelector<HTMLElement>('[data-shown-chars]')?.dataset['shownChars'] ?? 0);

/** The last frames of the stream, for whoever looks for a fault in it. */
export function FrameDebugPanel({ rows }: { rows: readonly EditRow[] }) {
  const [{ frames, now }, setSeen] = useState(() => ({ frames: framesSnapshot(), now: Date.now() }));
  const look = useCallback(() => setSeen({ frames: framesSnapshot(), now: Date.now() }), []);
  useCrossPlatformEvent('kb-edit:frame', look);
  useEffect(() => {
    const timer = setInterval(look, EVERY_MS);
    return () => clearInterval(timer);
  }, [look]);
  const streaming = rows.find((row) => row.kind === 'assistant' && row.streaming);
  const targetChars = streaming?.kind === 'assistant' ? streaming.text.length : 0;
  const lag = most(frames.map((frame) => frame.lag));
  const seq = most(frames.map((frame) => frame.seq)) || null;
  const last = frames.at(-1);
  const first = Math.max(0, frames.length - LAST);
  return (
    <section className={styles.log} aria-label="帧调试">
      <p>
        帧调试 · 共 {frames.length} 帧（delta {frames.filter(({ type }) => type === 'assistant-delta').length}
        ）· 已显示 {streaming ? shownChars() : 0}/{targetChars} 字{lag === null ? '' : ` · Δat≤${lag}ms`}
      </p>
      <p>
        最后 durable seq={seq ?? '无'} ·{' '}
        {last ? `最后一条帧 ${Math.max(0, Math.round((now - last.at) / 1000))}s 前` : '还没收到任何帧'}
      </p>
      <div>
        <pre>
          {frames
            .slice(first)
            .map(({ at, type, detail, text }, place) => {
              const waited = at - (frames[first + place - 1]?.at ?? at);
              return `[+${waited}ms] ${type} ${detail}${text ? `  ${text}` : ''}`;
            })
            .join('\n') || '还没有收到任何帧（检查 SSE 是否连上）'}
        </pre>
      </div>
    </section>
  );
}
