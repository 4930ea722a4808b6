import { useRef, type HTMLAttributes } from 'react';
import { useOneTabStop } from './use-one-tab-stop';

interface ControlGroupProps extends HTMLAttributes<HTMLDivElement> {
  role?: 'toolbar' | 'radiogroup' | 'tablist' | 'group';
  label: string;
}

/** Groups buttons or options into one tab stop; arrow keys move between them. */
export function ControlGroup({ role = 'toolbar', label, ...rest }: ControlGroupProps) {
  const box = useRef<HTMLDivElement>(null);
  const keys = useOneTabStop(box);
  // Only the controls take the focus, not the group.
  return <div {...rest} ref={box} role={role} aria-label={label} {...keys} />;
}
