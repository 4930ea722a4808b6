/*
 * Keeps the latest frames of the stream in a list on the global object and announces each new one
 * as an event while recording is switched on. The switch is read from the page's address when the
 * module loads and kept in two places, a global flag and the page's store; either of them turns
 * recording on. To record a frame, its log entry and its delay are worked out first, because the
 * one-line summary is built from both.
 */
import { pageStore } from '@/core/storage/page-stores';
import { emitCrossPlatformEvent } from '@/platform/events';
import { numberOrZero, textOrEmpty } from '@/platform/read-value';
import { recordOrUndefined } from '../api/result';
import { numberIn, textIn, type EditFrame, type Fields } from './journal/frames';
import { readEntries, type EditEvent } from './journal/log-entry';

// A debug log of the stream: "?kbdebug=1" in the page's address records the last frames while the window is open,
// "?kbdebug=0" stops it.

/** A recorded frame. */
export interface FrameDebugRecord {
  at: number;
  type: string;
  /** A summary of the frame in one line. */
  detail: string;
  /**
   * Runs of whitespace become one space and the text is cut after 40 characters; `raw` has it in
   * full.
   */
  text: string;
  /** Position in the conversation's log. */
  seq: number | null;
  /** Delay between sending and receiving a piece of text, in milliseconds. */
  lag: number | null;
  /**
   * The received frame itself, not a copy, so changing it here would change what other holders of
   * the frame see.
   */
  raw: EditFrame;
}

const DEBUG_STORAGE_KEY = 'kb-edit-debug';
const MAX_FRAMES = 400;
const TEXT_CHARS = 40;
/** Global, so that they can be used in the console. */
type DebugGlobals = { __kbEditDebugOn?: boolean; __kbEditFrames?: FrameDebugRecord[] };
const globals = globalThis as DebugGlobals;

/** Starts or stops the recording, as the page's address says. */
function readFrameDebugQuery(): void {
  // Without a `location`, the search is undefined and the option null, so neither branch below
  // runs and an earlier setting stays.
  const option = new URLSearchParams(globalThis.location?.search).get('kbdebug');
  const store = pageStore('sessionStorage');
  if (option === '1') {
    store?.setItem(DEBUG_STORAGE_KEY, '1');
    globals.__kbEditDebugOn = true;
    console.info('[kb-edit] 调试模式已开启（帧调试面板）');
  }
  if (option === '0') {
    store?.removeItem(DEBUG_STORAGE_KEY);
    globals.__kbEditDebugOn = false;
  }
}
readFrameDebugQuery();

export const isFrameDebugEnabled = (): boolean =>
  globals.__kbEditDebugOn === true || pageStore('sessionStorage')?.getItem(DEBUG_STORAGE_KEY) === '1';

/**
 * Returns a new array, so sorting or trimming it leaves the recorded list alone. The records in it
 * are shared.
 */
export const framesSnapshot = (): FrameDebugRecord[] => [...(globals.__kbEditFrames ?? [])];

/**
 * Empty text counts as missing, because `textIn` turns it into null.
 */
const format = (value: unknown, missing = '?'): string => textIn(value) ?? missing;

const stepOf = ({ turn, step }: Fields) => `turn=${format(turn)} step=${format(step)}`;

function detailOf(frame: EditFrame, entry: EditEvent | undefined, lag: number | null): string {
  switch (frame.type) {
    case 'assistant-delta': {
      const flushes = frame['flushCount'] === undefined ? '' : ` flush=${format(frame['flushCount'])}`;
      const delay = lag === null ? '' : ` Δat=${lag}ms`;
      const { length } = textOrEmpty(frame['text']);
      return `${stepOf(frame)} seq=${format(frame['seq'])} chars=${length}${delay}${flushes}`;
    }
    case 'event': {
      const summary = `${format(entry?.type)} seq=${format(entry?.seq)}`;
      return entry?.type === 'assistant/message' ? `${summary} ${stepOf({ ...entry })}` : summary;
    }
    case 'snapshot': {
      const { records, assistantStream: stream } = frame;
      const count = Array.isArray(records) ? records.length : 0;
      const streamSeq = numberOrZero(frame['assistantStreamSeq']);
      const { length } = textOrEmpty(stream);
      return `records=${count} cursor=${format(frame['cursor'])} streamSeq=${streamSeq} streamChars=${length}`;
    }
    case 'assistant-stream': {
      const { type, attemptId } = recordOrUndefined(frame['frame']) ?? {};
      return `${format(type)} attempt=${format(attemptId)}`;
    }
    default:
      return `status=${format(frame['status'], '-')}`;
  }
}

function describeFrame(frame: EditFrame): FrameDebugRecord {
  const now = Date.now();
  const [entry] = readEntries([frame['event']]);
  const sentAt = frame.type === 'assistant-delta' ? numberIn(frame['at']) : null;
  // The two times can come from different clocks. Sent at 1000 and received at 1250 gives 250;
  // sent at 1300 by a clock that runs ahead gives 0 instead of -50.
  const lag = sentAt ? Math.max(0, now - sentAt) : null;
  const text = entry?.text ?? textOrEmpty(frame['text']);
  return {
    at: now,
    type: format(frame.type),
    detail: detailOf(frame, entry, lag),
    text: text.replace(/\s+/g, ' ').slice(0, TEXT_CHARS),
    seq: numberIn(entry ? entry.seq : frame['cursor']),
    lag,
    raw: frame,
  };
}

export function recordFrame(frame: EditFrame): void {
  if (!isFrameDebugEnabled()) return;
  const record = describeFrame(frame);
  // Builds a new list instead of changing the old one. With 400 records present, the new one makes
  // 401 and the oldest is dropped.
  globals.__kbEditFrames = [...(globals.__kbEditFrames ?? []), record].slice(-MAX_FRAMES);
  emitCrossPlatformEvent('kb-edit:frame', record);
}
