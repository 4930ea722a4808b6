import { useMemo } from 'react';
import { readUtc, useByTheClock } from '@/platform/time';
import { useNavigationContext } from '@/navigation/navigation-context';

/** Whether a policy still holds. */
export const holds = (time: string | null | undefined): boolean =>
  (readUtc(time)?.getTime() ?? 0) > Date.now();

const CHOICES = [
  { choice: 'approve', label: ' · 自动扣费', closing: '自动扣费' },
  { choice: 'reject', label: ' · 保持关闭', closing: '自动保持关闭' },
] as const;

const ALL = (['contacts', 'background_check'] as const).flatMap((kind) =>
  CHOICES.map((choice) => ({ kind, ...choice })),
);

/** The choices that hold in the open chat for the rest of the day. */
export function usePolicies() {
  const chat = useNavigationContext((state) => state.selectedConversation);
  const holding = useByTheClock(() =>
    ALL.flatMap(({ kind, choice }, at) => (holds(chat?.[`${kind}_auto_${choice}_before`]) ? at : [])).join(),
  );
  return useMemo(() => ALL.filter((_, at) => holding.split(',').includes(String(at))), [holding]);
}
