import { pageStore } from '@/core/storage/page-stores';
import { emitCrossPlatformEvent } from '@/platform/events';
import { numberOrZero } from '@/platform/read-value';
import { recordOrUndefined } from '../api/result';
import { countIn, textIn, type EditFrame, type Fields } from './journal/frames';
import { textOfContent } from './journal/log-entry';

/**
 * A debug log of the stream: "?kbdebug=1" in the page's address records the last frames while the window is open,
 * "?kbdebug=0" stops it.
 */
export interface FrameDebugRecord {
  at: number;
  type: string;
  /** A summary of the frame in one line. */
  detail: string;
  text: string;
  seq: number | null;
  /** Delay between sending and receiving a piece of text, in milliseconds. */
  lag: number | null;
  raw: EditFrame;
}

const DEBUG_STORAGE_KEY = 'kb-edit-debug';
const MAX_FRAMES = 400;
const TEXT_CHARS = 40;
type DebugPage = { __kbEditDebugOn?: boolean; __kbEditFrames?: FrameDebugRecord[] };
const page = globalThis as DebugPage;

function readFrameDebugQuery(): void {
  const option = new URLSearchParams(globalThis.location?.search).get('kbdebug');
  const store = pageStore('sessionStorage');
  if (option === '1') {
    store?.setItem(DEBUG_STORAGE_KEY, '1');
    page.__kbEditDebugOn = true;
    console.info('[kb-edit] 调试模式已开启（帧调试面板）');
  }
  if (option === '0') {
    store?.removeItem(DEBUG_STORAGE_KEY);
    page.__kbEditDebugOn = false;
  }
}
readFrameDebugQuery();

export const isFrameDebugEnabled = (): boolean =>
  page.__kbEditDebugOn === true || pageStore('sessionStorage')?.getItem(DEBUG_STORAGE_KEY) === '1';

export const framesSnapshot = (): FrameDebugRecord[] => [...(page.__kbEditFrames ?? [])];

const format = (value: unknown, missing = '?'): string => textIn(value) ?? missing;

const turnAndStep = ({ turn, step }: Fields) => `turn=${format(turn)} step=${format(step)}`;

function detailOf(frame: EditFrame, lag: number | null): string {
  const event = recordOrUndefined(frame['event']) ?? {};
  const inner = recordOrUndefined(frame['frame']) ?? {};
  switch (frame.type) {
    case 'assistant-delta': {
      const length = typeof frame['text'] === 'string' ? frame['text'].length : 0;
      const flushes = frame['flushCount'] === undefined ? '' : ` flush=${format(frame['flushCount'])}`;
      const delay = lag === null ? '' : ` Δat=${lag}ms`;
      return `${turnAndStep(frame)} seq=${format(frame['seq'])} chars=${length}${delay}${flushes}`;
    }
    case 'event': {
      const summary = `${format(event['type'])} seq=${format(event['seq'])}`;
      return event['type'] === 'assistant/message'
        ? `${summary} ${turnAndStep(recordOrUndefined(event['data']) ?? {})}`
        : summary;
    }
    case 'snapshot': {
      const { records, assistantStream: stream } = frame;
      const count = Array.isArray(records) ? records.length : 0;
      const length = typeof stream === 'string' ? stream.length : 0;
      const streamSeq = numberOrZero(frame['assistantStreamSeq']);
      return `records=${count} cursor=${format(frame['cursor'])} streamSeq=${streamSeq} streamChars=${length}`;
    }
    case 'assistant-stream':
      return `${format(inner['type'])} attempt=${format(inner['attemptId'])}`;
    default:
      return `status=${format(frame['status'], '-')}`;
  }
}

function textOfFrame(frame: EditFrame): string {
  if (typeof frame['text'] === 'string') return frame['text'];
  const data =
    recordOrUndefined(recordOrUndefined(frame['event'])?.['data']) ?? recordOrUndefined(frame['data']);
  return textOfContent(recordOrUndefined(data?.['message'])?.['content'] ?? data?.['content']);
}

function lagOfFrame(frame: EditFrame, now: number): number | null {
  const sent = frame.type === 'assistant-delta' ? countIn(frame['at']) : null;
  return sent === null ? null : Math.max(0, now - sent);
}

function describeFrame(frame: EditFrame, now = Date.now()): FrameDebugRecord {
  const lag = lagOfFrame(frame, now);
  const position =
    frame.type === 'event'
      ? recordOrUndefined(frame['event'])?.['seq']
      : frame.type === 'snapshot'
        ? frame['cursor']
        : null;
  return {
    at: now,
    type: format(frame.type),
    detail: detailOf(frame, lag),
    text: textOfFrame(frame).replace(/\s+/g, ' ').slice(0, TEXT_CHARS),
    seq: countIn(position),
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
