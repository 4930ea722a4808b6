import { useEffect, useMemo } from 'react';
import { toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';

interface Inside {
  /** Names the pool or group among others of its kind. */
  kind: string;
  id: number | null | undefined;
  read: (id: number, signal: AbortSignal) => Promise<ApiResult<readonly number[]>>;
  /** What is said when it cannot be read, and what follows from that. */
  failed: string;
  warning: string;
}

/** Who is in a pool or group already, read anew for each opening. A failure is told, and nobody counts as in there. */
export function useIdsInside({ kind, id, read, failed, warning }: Inside) {
  const { data, failure, isLoading } = useReading(
    id && id > 0 ? [kind, id] : null,
    (signal) => read(id ?? 0, signal),
    { discardOnClose: true },
  );
  useEffect(() => {
    if (!failure) return;
    const { message, silent } = toUserMessage(failure, { fallback: failed });
    if (!silent) showGlobalToast(`${message}（${warning}）`, 'error');
  }, [failure, failed, warning]);
  return { ids: useMemo(() => new Set(data), [data]), isLoading };
}
