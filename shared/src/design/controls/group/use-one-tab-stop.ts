import { useEffect, useRef, type FocusEvent, type KeyboardEvent, type RefObject } from 'react';

const CONTROLS =
  'button:not([disabled]),input[type=checkbox]:not([disabled]),[role=button],[role=radio],[role=checkbox]';
const SELECTED = ['aria-checked', 'aria-current', 'aria-selected'];
const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowUp: -1,
  ArrowRight: 1,
  ArrowDown: 1,
  Home: -Infinity,
  End: Infinity,
};
const controlsOf = (box: HTMLElement | null): HTMLElement[] =>
  [...(box?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])].filter(
    (control) => control.getAttribute('aria-disabled') !== 'true',
  );

/** Makes the controls in a box one tab stop; arrow keys move between them (roving tabindex). */
export function useOneTabStop(box: RefObject<HTMLElement | null>) {
  const lastFocused = useRef<HTMLElement | null>(null);
  const updateTabStops = () => {
    const controls = controlsOf(box.current);
    const stop =
      controls.find((control) => control === lastFocused.current) ??
      controls.find((control) => SELECTED.some((name) => control.getAttribute(name) === 'true')) ??
      controls[0];
    for (const control of controls) control.tabIndex = control === stop ? 0 : -1;
  };
  // After every render, because new controls are tab stops by default.
  useEffect(updateTabStops);
  return {
    onFocus({ target }: FocusEvent<HTMLElement>) {
      // React events also bubble from dialogs that a control opened in a portal.
      if (!controlsOf(box.current).includes(target)) return;
      lastFocused.current = target;
      updateTabStops();
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      // A menu's button opens its menu by an arrow key.
      if (event.defaultPrevented) return;
      const step = STEPS[event.key];
      const controls = controlsOf(box.current);
      const index = controls.indexOf(event.target as HTMLElement);
      if (step === undefined || index < 0) return;
      event.preventDefault();
      controls[Math.min(Math.max(index + step, 0), controls.length - 1)]?.focus();
    },
  };
}
