import { useEffect, useRef, type FocusEvent, type KeyboardEvent, type RefObject } from 'react';

const CONTROLS =
  ':is(button:enabled,input[type=checkbox]:enabled,[role=button],[role=radio],[role=checkbox]):not([aria-disabled=true])';
const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowUp: -1,
  ArrowRight: 1,
  ArrowDown: 1,
  Home: -Infinity,
  End: Infinity,
};
const controlsOf = (box: HTMLElement | null): HTMLElement[] =>
  box ? [...box.querySelectorAll<HTMLElement>(CONTROLS)] : [];

/** Makes the controls in a box one stop of the tab key; the arrow keys go from one to the next. */
export function useOneTabStop(box: RefObject<HTMLElement | null>) {
  const reached = useRef<HTMLElement | null>(null);
  const keepOne = () => {
    const controls = controlsOf(box.current);
    const stop =
      controls.find((control) => control === reached.current) ??
      controls.find((control) =>
        control.matches('[aria-checked=true],[aria-current=true],[aria-selected=true]'),
      ) ??
      controls[0];
    for (const control of controls) control.tabIndex = control === stop ? 0 : -1;
  };
  // After every drawing: controls come and go, and each believes that it is a stop.
  useEffect(keepOne);
  return {
    onFocus({ target }: FocusEvent<HTMLElement>) {
      // A dialog that a control opened belongs to the box in React alone.
      if (!controlsOf(box.current).includes(target)) return;
      reached.current = target;
      keepOne();
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const step = STEPS[event.key];
      const controls = controlsOf(box.current);
      const at = controls.indexOf(event.target as HTMLElement);
      if (step === undefined || at < 0) return;
      event.preventDefault();
      controls[Math.min(Math.max(at + step, 0), controls.length - 1)]?.focus();
    },
  };
}
