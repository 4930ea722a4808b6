import { useState } from 'react';
import type { OutreachPlanStep } from '../../model/plan';

export const rowKeyOf = ({ step_key }: OutreachPlanStep, place: number): string =>
  step_key || `step-${place}`;

/** Which rows of a card show their whole text. */
export function useOpenRows() {
  const [open, setOpen] = useState<Readonly<Record<string, boolean>>>({});
  return {
    isOpen: (key: string) => open[key] ?? false,
    toggle: (key: string) => setOpen((now) => ({ ...now, [key]: !now[key] })),
    show: (key: string) => setOpen((now) => ({ ...now, [key]: true })),
  };
}
