import { useEffect, useEffectEvent, type RefObject } from 'react';

/**
 * The arrow keys turn to the next mail while the focus is nowhere in particular or in the list. Menus, the calendar and
 * a mail that scrolls keep them.
 */
export function useArrowKeys(
  list: RefObject<HTMLElement | null>,
  isOn: boolean,
  onMove: (step: 1 | -1) => boolean,
): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    const { target } = event;
    const isMeant = target === document.body || (target instanceof Node && list.current?.contains(target));
    if (isMeant && onMove(event.key === 'ArrowDown' ? 1 : -1)) event.preventDefault();
  });
  useEffect(() => {
    if (!isOn) return;
    const listen = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [isOn]);
}
