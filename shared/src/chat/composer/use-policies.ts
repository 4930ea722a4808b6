import { useMemo } from 'react';
import { readUtc, useTimeText } from '@/platform/time';
import { useNavigationContext } from '@/navigation/navigation-context';

/** Returns true if the policy has not expired. */
export const isActive = (time: string | null | undefined): boolean =>
  (readUtc(time)?.getTime() ?? 0) > Date.now();

const CHOICES = [
  { choice: 'approve', label: ' · 自动扣费', closing: '自动扣费' },
  { choice: 'reject', label: ' · 保持关闭', closing: '自动保持关闭' },
] as const;

const ALL = (['contacts', 'background_check'] as const).flatMap((kind) =>
  CHOICES.map((choice) => ({ kind, ...choice })),
);

/** Returns the policies of the open chat that are active now. */
export function usePolicies() {
  const chat = useNavigationContext((state) => state.selectedConversation);
  const activeIndexes = useTimeText(() =>
    ALL.flatMap(({ kind, choice }, index) =>
      isActive(chat?.[`${kind}_auto_${choice}_before`]) ? index : [],
    ).join(),
  );
  return useMemo(
    () => ALL.filter((_, index) => activeIndexes.split(',').includes(String(index))),
    [activeIndexes],
  );
}
