import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { Records } from './use-records';

/**
 * Selects the next or previous mail with the arrow keys while the list or no element has focus. Menus, the calendar
 * and a scrollable mail handle the keys themselves.
 */
export function useArrowKeys(list: RefObject<HTMLElement | null>, isOn: boolean, records: Records): void {
  /** Returns whether there is a mail to select. */
  const selectNeighbour = (step: 1 | -1): boolean => {
    const { response, selectedRecordId, select } = records;
    // Several rows can have the same `record_id`; the keys select each id once.
    const ids = [...new Set(response?.items.map(({ record_id }) => record_id))];
    const current = ids.findIndex((id) => id === selectedRecordId);
    // At either end of the list, the mail stays selected.
    const next = current < 0 ? ids[0] : (ids[current + step] ?? ids[current]);
    if (next === undefined) return false;
    select(next);
    const row = list.current?.querySelector<HTMLElement>(`[data-record="${next}"]`);
    if (list.current?.contains(document.activeElement)) row?.focus({ preventScroll: true });
    row?.scrollIntoView?.({ block: 'nearest' });
    return true;
  };
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    const { target } = event;
    const isInScope = target === document.body || (target instanceof Node && list.current?.contains(target));
    if (isInScope && selectNeighbour(event.key === 'ArrowDown' ? 1 : -1)) event.preventDefault();
  });
  useEffect(() => {
    if (!isOn) return;
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [isOn]);
}
