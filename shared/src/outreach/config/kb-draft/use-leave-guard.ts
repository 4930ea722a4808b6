import { useEffect } from 'react';
import { holdPage } from '@/platform/hold-page';

/** Has the page asked for before it is closed or reloaded. */
export function useLeaveGuard(isOn: boolean): void {
  useEffect(() => (isOn ? holdPage() : undefined), [isOn]);
}
