import { useRef, useState } from 'react';
import type { OutreachEmailStep } from '../../model/email-step';

/** The lists of texts in a mail's instructions. */
export type StepList = 'content_points' | 'constraints';

/** The text in the input of a list, which has not been added to the list yet. */
export interface TypedText {
  text: string;
  onChange: (text: string) => void;
}

const keyOf = (stepKey: string | number, list: StepList) => `${stepKey} ${list}`;

/**
 * Stores text that was typed into the mails' lists but not yet added. It survives switching between mails. Before saving or
 * leaving, `addTo` adds it. `stepKey` identifies a mail.
 */
export function useTypedTexts() {
  const [texts, setTexts] = useState<Readonly<Record<string, string>>>({});
  // On blur an input method may commit text that `addTo` needs before the next render.
  const latest = useRef(texts);
  const change = (next: typeof texts) => {
    latest.current = next;
    setTexts(next);
  };
  const completeList = (stepKey: string | number, list: StepList, values: string[]): string[] => {
    const text = latest.current[keyOf(stepKey, list)]?.trim();
    return text && !values.includes(text) ? [...values, text] : values;
  };
  return {
    get(stepKey: string | number, list: StepList): TypedText {
      const key = keyOf(stepKey, list);
      return {
        text: texts[key] ?? '',
        onChange: (text) => change({ ...latest.current, [key]: text }),
      };
    },
    hasAny: () => Object.values(latest.current).some((text) => text.trim()),
    addTo: <Step extends Pick<OutreachEmailStep, StepList>>(stepKey: string | number, step: Step): Step => ({
      ...step,
      content_points: completeList(stepKey, 'content_points', step.content_points),
      constraints: completeList(stepKey, 'constraints', step.constraints),
    }),
    clear: () => change({}),
  };
}
