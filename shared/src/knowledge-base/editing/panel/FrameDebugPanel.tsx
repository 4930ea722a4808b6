import { useCallback, useEffect, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { framesSnapshot, type FrameDebugRecord } from '../frame-log';
import type { AssistantRow, EditRow } from '../rows/row';
import styles from './frame-debug.module.css';

const VISIBLE_FRAMES = 25;
const UPDATE_MS = 500;
const maxOf = (values: readonly (number | null)[]): number | null => {
  const numbers = values.filter((value) => value !== null);
  return numbers.length ? Math.max(...numbers) : null;
};

const isStreaming = (row: EditRow): row is AssistantRow => row.kind === 'assistant' && row.streaming;

/** One line for each frame, with the time since the frame before. */
const linesOf = (frames: readonly FrameDebugRecord[]): string[] =>
  frames.map(({ at, type, detail, text }, index) => {
    const delay = at - (frames[index - 1]?.at ?? at);
    return `[+${delay}ms] ${type} ${detail}${text ? `  ${text}` : ''}`;
  });

/** The number of visible characters of the streamed answer, published by `messages/MessageRow`. */
const visibleChars = (): number =>
  Number(document.querySelector<HTMLElement>('[data-shown-chars]')?.dataset['shownChars'] ?? 0);

/** Shows the last frames of the stream, for debugging. */
export function FrameDebugPanel({ rows }: { rows: readonly EditRow[] }) {
  const [{ frames, now }, setSnapshot] = useState(() => ({ frames: framesSnapshot(), now: Date.now() }));
  const update = useCallback(() => setSnapshot({ frames: framesSnapshot(), now: Date.now() }), []);
  useCrossPlatformEvent('kb-edit:frame', update);
  useEffect(() => {
    const timer = setInterval(update, UPDATE_MS);
    return () => clearInterval(timer);
  }, [update]);
  const answer = rows.find(isStreaming);
  const deltas = frames.filter(({ type }) => type === 'assistant-delta');
  const lag = maxOf(frames.map((frame) => frame.lag));
  const seq = maxOf(frames.map((frame) => frame.seq));
  const last = frames.at(-1);
  return (
    <section className={styles.log} aria-label="帧调试">
      <p>
        帧调试 · 共 {frames.length} 帧（delta {deltas.length}）· 已显示 {answer ? visibleChars() : 0}/
        {answer?.text.length ?? 0} 字{lag === null ? '' : ` · Δat≤${lag}ms`}
      </p>
      <p>
        最后 durable seq={seq || '无'} ·{' '}
        {last ? `最后一条帧 ${Math.max(0, Math.round((now - last.at) / 1000))}s 前` : '还没收到任何帧'}
      </p>
      <div>
        <pre>
          {linesOf(frames).slice(-VISIBLE_FRAMES).join('\n') || '还没有收到任何帧（检查 SSE 是否连上）'}
        </pre>
      </div>
    </section>
  );
}
