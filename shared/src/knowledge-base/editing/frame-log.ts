import { pageStore } from '@/core/storage/page-stores';
import { emitCrossPlatformEvent } from '@/platform/events';
import { recordOf } from '../api/result';
import type { EditFrame, Fields } from './journal/frames';
import { countIn, numberIn, textIn, textOfContent } from './journal/read-event';

/**
 * For whoever looks for a fault in the stream: "?kbdebug=1" in the page's address keeps the last frames for as long as the
 * window lives, "?kbdebug=0" ends it.
 */
export interface FrameDebugRecord {
  at: number;
  type: string;
  /** One line that tells what was in it. */
  detail: string;
  text: string;
  seq: number | null;
  /** How long a piece of text took to arrive, in milliseconds. */
  lag: number | null;
  raw: EditFrame;
}

const DEBUG_STORAGE_KEY = 'kb-edit-debug';
const MAX_FRAMES = 400;
const TEXT_CHARS = 40;
type DebugPage = { __kbEditDebugOn?: boolean; __kbEditFrames?: FrameDebugRecord[] };
const page = globalThis as DebugPage;

function readFrameDebugQuery(): void {
  const wanted = new URLSearchParams(globalThis.location?.search).get('kbdebug');
  const store = pageStore('sessionStorage');
  if (wanted === '1') {
    store?.setItem(DEBUG_STORAGE_KEY, '1');
    page.__kbEditDebugOn = true;
    console.info('[kb-edit] 调试模式已开启（帧调试面板）');
  }
  if (wanted === '0') {
    store?.removeItem(DEBUG_STORAGE_KEY);
    page.__kbEditDebugOn = false;
  }
}
readFrameDebugQuery();

export const isFrameDebugEnabled = (): boolean =>
  page.__kbEditDebugOn === true || pageStore('sessionStorage')?.getItem(DEBUG_STORAGE_KEY) === '1';

export const framesSnapshot = (): FrameDebugRecord[] => [...(page.__kbEditFrames ?? [])];

const told = (value: unknown, missing = '?'): string => textIn(value) ?? missing;

const turnAndStep = ({ turn, step }: Fields) => `turn=${told(turn)} step=${told(step)}`;

function detailOf(frame: EditFrame, lag: number | null): string {
  const event = recordOf(frame['event']) ?? {};
  const inner = recordOf(frame['frame']) ?? {};
  switch (frame.type) {
    case 'assistant-delta': {
      const length = typeof frame['text'] === 'string' ? frame['text'].length : 0;
      const flushes = frame['flushCount'] === undefined ? '' : ` flush=${told(frame['flushCount'])}`;
      const delay = lag === null ? '' : ` Δat=${lag}ms`;
      return `${turnAndStep(frame)} seq=${told(frame['seq'])} chars=${length}${delay}${flushes}`;
    }
    case 'event': {
      const place = `${told(event['type'])} seq=${told(event['seq'])}`;
      return event['type'] === 'assistant/message'
        ? `${place} ${turnAndStep(recordOf(event['data']) ?? {})}`
        : place;
    }
    case 'snapshot': {
      const { records, assistantStream: stream } = frame;
      const count = Array.isArray(records) ? records.length : 0;
      const length = typeof stream === 'string' ? stream.length : 0;
      const streamSeq = numberIn(frame['assistantStreamSeq']);
      return `records=${count} cursor=${told(frame['cursor'])} streamSeq=${streamSeq} streamChars=${length}`;
    }
    case 'assistant-stream':
      return `${told(inner['type'])} attempt=${told(inner['attemptId'])}`;
    default:
      return `status=${told(frame['status'], '-')}`;
  }
}

function textOfFrame(frame: EditFrame): string {
  if (typeof frame['text'] === 'string') return frame['text'];
  const data = recordOf(recordOf(frame['event'])?.['data']) ?? recordOf(frame['data']);
  return textOfContent(recordOf(data?.['message'])?.['content'] ?? data?.['content']);
}

function lagOfFrame(frame: EditFrame, now: number): number | null {
  const sent = frame.type === 'assistant-delta' ? countIn(frame['at']) : null;
  return sent === null ? null : Math.max(0, now - sent);
}

function describeFrame(frame: EditFrame, now = Date.now()): FrameDebugRecord {
  const lag = lagOfFrame(frame, now);
  const place =
    frame.type === 'event'
      ? recordOf(frame['event'])?.['seq']
      : frame.type === 'snapshot'
        ? frame['cursor']
        : null;
  return {
    at: now,
    type: told(frame.type),
    detail: detailOf(frame, lag),
    text: textOfFrame(frame).replace(/\s+/g, ' ').slice(0, TEXT_CHARS),
    seq: countIn(place),
    lag,
    raw: frame,
  };
}

export function recordFrame(frame: EditFrame): void {
  if (!isFrameDebugEnabled()) return;
  const record = describeFrame(frame);
  page.__kbEditFrames = [...(page.__kbEditFrames ?? []), record].slice(-MAX_FRAMES);
  emitCrossPlatformEvent('kb-edit:frame', record);
}
