import { useCallback, useEffect, useRef } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { AgentFormValidation } from '../model/validation';

const MARGIN = 16;
const FOCUSED_FIELD = ':is(input, textarea):focus';

/**
 * Scrolls the form to one of its sections, which have the attribute `data-part`. With `showErrors` it scrolls to the first
 * invalid section, then to the next one once that is valid, but never while a field has the focus.
 */
export function useSectionScroll(validation: AgentFormValidation, showErrors: boolean) {
  const scroller = useRef<HTMLDivElement>(null);
  const hasFocusedField = () => Boolean(scroller.current?.querySelector(FOCUSED_FIELD));
  /** Without a section, scrolls to the top, where the name is. */
  const scrollTo = useCallback((name: string | null) => {
    const top = scroller.current?.querySelector<HTMLElement>(`[data-part="${name}"]`)?.offsetTop ?? 0;
    scroller.current?.scrollTo({ top: Math.max(0, top - MARGIN), behavior: 'smooth' });
  }, []);

  const hasErrors = showErrors && !validation.isValid;
  const invalidSection = validation.firstErrorSection;
  /** The invalid section that was scrolled to last: null for the name, undefined for none. */
  const scrolledSection = useRef<string | null>(undefined);
  const scrollToInvalid = () => {
    if (!hasErrors || scrolledSection.current === invalidSection) return;
    scrolledSection.current = invalidSection;
    scrollTo(invalidSection);
  };
  useEffect(() => {
    if (!hasErrors) scrolledSection.current = undefined;
    else if (!hasFocusedField()) scrollToInvalid();
  });
  const latestScrollToInvalid = useLatest(scrollToInvalid);
  /** Leaving a field does not re-render, so the effect above does not run. */
  const onFieldBlur = () =>
    requestAnimationFrame(() => {
      if (!hasFocusedField()) latestScrollToInvalid.current();
    });
  return { scroller, scrollTo, scrollToInvalid, onFieldBlur };
}
