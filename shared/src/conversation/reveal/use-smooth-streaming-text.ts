import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  createRevealPace,
  DEFAULT_SMOOTH_REVEAL_OPTIONS,
  getNextRevealChunk,
  getPendingText,
  isAppendOnlyUpdate,
  type SmoothRevealOptions,
} from './reveal-step';

interface SmoothStreamingTextOptions extends Partial<SmoothRevealOptions> {
  targetContent: string;
  enabled: boolean;
  isStreaming: boolean;
  messageId: number | string;
  /** Shows the whole text when the stream ends. Default is true. */
  flushOnComplete?: boolean;
  /**
   * Returns options for each step, depending on the hidden text; they override the fixed ones. Called with an empty
   * text when nothing is hidden, which ends a catch-up.
   */
  pace?: (pending: string) => Partial<SmoothRevealOptions>;
}

/** Reveals a streamed text at a steady speed. Text that is replaced instead of extended is shown at once. */
export function useSmoothStreamingText({
  targetContent,
  enabled,
  isStreaming,
  messageId,
  flushOnComplete = true,
  pace,
  ...options
}: SmoothStreamingTextOptions) {
  const [displayContent, setDisplayContent] = useState(targetContent);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  const displayed = useRef(targetContent);
  const previous = useRef({ messageId, targetContent });
  const latest = useRef({ targetContent, enabled, isStreaming, options, pace });
  useLayoutEffect(() => {
    latest.current = { targetContent, enabled, isStreaming, options, pace };
  });

  const show = useCallback((text: string) => {
    displayed.current = text;
    setDisplayContent(text);
  }, []);
  const cancel = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
  }, []);
  const flush = useCallback(() => {
    cancel();
    show(latest.current.targetContent);
  }, [cancel, show]);

  const showNextChunk = useCallback(() => {
    timer.current = undefined;
    const { current } = latest;
    const pending = getPendingText(displayed.current, current.targetContent);
    const chunk = getNextRevealChunk(pending, { ...current.options, ...current.pace?.(pending) });
    if (chunk) show(displayed.current + chunk);
  }, [show]);
  /** Schedules the next step, unless one is scheduled or everything is visible. */
  const scheduleStep = useCallback(() => {
    const { current } = latest;
    const isAllVisible = !getPendingText(displayed.current, current.targetContent);
    if (isAllVisible) current.pace?.('');
    const isScheduled = timer.current !== undefined;
    if (isScheduled || isAllVisible || !current.enabled || !current.isStreaming) return;
    const delay = current.options.frameMs || DEFAULT_SMOOTH_REVEAL_OPTIONS.frameMs;
    timer.current = setTimeout(showNextChunk, delay);
  }, [showNextChunk]);

  useEffect(() => {
    const { current: before } = previous;
    previous.current = { messageId, targetContent };
    const isExtended =
      before.messageId === messageId && isAppendOnlyUpdate(before.targetContent, targetContent);
    if (enabled && isExtended) scheduleStep();
    else flush();
  }, [targetContent, messageId, enabled, scheduleStep, flush]);

  useEffect(() => {
    if (!isStreaming && flushOnComplete) flush();
    else scheduleStep();
  }, [isStreaming, flushOnComplete, scheduleStep, flush]);

  // The next step waits until this one is rendered, so that slow screens get fewer steps.
  useEffect(scheduleStep, [displayContent, scheduleStep]);
  useEffect(() => cancel, [cancel]);

  return { displayContent, isRevealing: displayContent !== targetContent, flush };
}

/** Reveals a running answer steadily, never more than a second behind the received text. */
export function useRevealedAnswer(options: SmoothStreamingTextOptions) {
  const [pace] = useState(createRevealPace);
  return useSmoothStreamingText({ pace, ...options });
}
