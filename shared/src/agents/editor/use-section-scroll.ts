import { useCallback, useEffect, useRef } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { AgentFormValidation } from '../model/validation';

const MARGIN = 16;
const FOCUSED_FIELD = ':is(input, textarea):focus';

/** A section, or null for the top of the form, where the name is. */
type Target = string | null;

/**
 * Scrolls the form to one of its sections, which have the attribute `data-part`. With `showErrors` it scrolls to the first
 * invalid section, then to the next one once that is valid, but never while a field has the focus.
 */
export function useSectionScroll(validation: AgentFormValidation, showErrors: boolean) {
  const scroller = useRef<HTMLDivElement>(null);
  const hasFocusedField = () => Boolean(scroller.current?.querySelector(FOCUSED_FIELD));
  const scrollTo = useCallback((target: Target) => {
    const section = target && scroller.current?.querySelector<HTMLElement>(`[data-part="${target}"]`);
    const top = section ? Math.max(0, section.offsetTop - MARGIN) : 0;
    scroller.current?.scrollTo({ top, behavior: 'smooth' });
  }, []);

  const hasErrors = showErrors && !validation.isValid;
  const firstInvalid: Target = validation.firstErrorSection;
  /** Where the last error was scrolled to; undefined while there is none. */
  const lastInvalid = useRef<Target>(undefined);
  const scrollToInvalid = () => {
    if (!hasErrors) return;
    lastInvalid.current = firstInvalid;
    scrollTo(firstInvalid);
  };
  const scrollToNextInvalid = () => {
    if (lastInvalid.current !== firstInvalid) scrollToInvalid();
  };
  useEffect(() => {
    if (!hasErrors) lastInvalid.current = undefined;
    else if (!hasFocusedField()) scrollToNextInvalid();
  });
  const latestScrollToNextInvalid = useLatest(scrollToNextInvalid);
  /** Leaving a field does not re-render, so the effect above does not run. */
  const onFieldBlur = () =>
    requestAnimationFrame(() => {
      if (!hasFocusedField()) latestScrollToNextInvalid.current();
    });
  return { scroller, scrollTo, scrollToInvalid, onFieldBlur };
}
