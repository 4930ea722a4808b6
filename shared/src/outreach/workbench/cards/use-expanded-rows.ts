import { useState } from 'react';
import type { OutreachPlanStep } from '../../model/plan';

export const rowKeyOf = ({ step_key }: OutreachPlanStep, index: number): string =>
  step_key || `step-${index}`;

/** The expanded rows of a card. */
export function useExpandedRows() {
  const [open, setOpen] = useState<Readonly<Record<string, boolean>>>({});
  return {
    isExpanded: (key: string) => open[key] ?? false,
    toggle: (key: string) => setOpen((current) => ({ ...current, [key]: !current[key] })),
    expand: (key: string) => setOpen((current) => ({ ...current, [key]: true })),
  };
}
