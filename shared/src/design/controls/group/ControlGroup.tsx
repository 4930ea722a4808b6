import { useRef, type HTMLAttributes } from 'react';
import { useOneTabStop } from './use-one-tab-stop';

interface ControlGroupProps extends HTMLAttributes<HTMLDivElement> {
  role?: 'toolbar' | 'radiogroup' | 'tablist' | 'group';
  label: string;
}

/** Buttons or choices that belong together: one stop of the tab key, arrow keys within. */
export function ControlGroup({ role = 'toolbar', label, ...further }: ControlGroupProps) {
  const box = useRef<HTMLDivElement>(null);
  const keys = useOneTabStop(box);
  // The controls have the focus, never the group itself.
  return <div {...further} ref={box} role={role} aria-label={label} {...keys} />;
}
