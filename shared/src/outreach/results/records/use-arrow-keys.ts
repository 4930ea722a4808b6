import { useEffect, useEffectEvent, type RefObject } from 'react';

/**
 * Selects the next or previous mail with the arrow keys while the list or no element has focus. Menus, the calendar
 * and a scrollable mail handle the keys themselves.
 */
export function useArrowKeys(
  list: RefObject<HTMLElement | null>,
  isOn: boolean,
  onMove: (step: 1 | -1) => boolean,
): void {
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    const { target } = event;
    const isInScope = target === document.body || (target instanceof Node && list.current?.contains(target));
    if (isInScope && onMove(event.key === 'ArrowDown' ? 1 : -1)) event.preventDefault();
  });
  useEffect(() => {
    if (!isOn) return;
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [isOn]);
}
