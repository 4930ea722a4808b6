import { useEffect } from 'react';
import { preventPageClose } from '@/platform/prevent-page-close';

/** Has the page asked for before it is closed or reloaded. */
export function useLeaveGuard(isOn: boolean): void {
  useEffect(() => (isOn ? preventPageClose() : undefined), [isOn]);
}
