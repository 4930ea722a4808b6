import { useEffect, useRef, type FocusEvent, type KeyboardEvent, type ReactNode } from 'react';

const BUTTONS = 'button:enabled,[role=button]:not([aria-disabled=true])';
const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  Home: -Infinity,
  End: Infinity,
};
const buttonsOf = (box: HTMLElement): HTMLElement[] => [...box.querySelectorAll<HTMLElement>(BUTTONS)];

/** Buttons in a row as one stop of the tab key; the arrow keys go from one to the next. */
export function Toolbar({
  label,
  className,
  children,
}: {
  label: string;
  className?: string | undefined;
  children: ReactNode;
}) {
  const box = useRef<HTMLDivElement>(null);
  const reached = useRef<HTMLElement | null>(null);
  const keepOneStop = () => {
    if (!box.current) return;
    const buttons = buttonsOf(box.current);
    const stop = buttons.find((button) => button === reached.current) ?? buttons[0];
    for (const button of buttons) button.tabIndex = button === stop ? 0 : -1;
  };
  // After every drawing: buttons come and go, and each believes that it is a stop.
  useEffect(keepOneStop);

  const follow = ({ target }: FocusEvent<HTMLElement>) => {
    // A dialog that a button opened belongs to it in React alone.
    if (!box.current?.contains(target)) return;
    reached.current = target;
    keepOneStop();
  };
  const move = (event: KeyboardEvent<HTMLElement>) => {
    const step = STEPS[event.key];
    const buttons = box.current ? buttonsOf(box.current) : [];
    const at = buttons.indexOf(event.target as HTMLElement);
    if (step === undefined || at < 0) return;
    event.preventDefault();
    buttons[Math.min(Math.max(at + step, 0), buttons.length - 1)]?.focus();
  };
  return (
    <div
      ref={box}
      role="toolbar"
      aria-label={label}
      // Its buttons have the focus, never the row itself.
      tabIndex={-1}
      data-sw-ring="none"
      className={className}
      onFocus={follow}
      onKeyDown={move}
    >
      {children}
    </div>
  );
}
