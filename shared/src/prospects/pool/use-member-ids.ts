import { useEffect, useMemo } from 'react';
import { toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';

interface MemberQuery {
  /** Identifies the kind of pool or group for caching. */
  kind: string;
  id: number | null | undefined;
  read: (id: number, signal: AbortSignal) => Promise<ApiResult<readonly number[]>>;
  /** Error message, and its consequence for the user. */
  failed: string;
  warning: string;
}

/**
 * Loads the ids of the companies in a pool or group, again for each opening. After a failure it shows an error and
 * returns none.
 */
export function useMemberIds({ kind, id, read, failed, warning }: MemberQuery) {
  const reading = useReading(id && id > 0 ? [kind, id] : null, (signal) => read(id ?? 0, signal), {
    discardOnClose: true,
  });
  const { failure, isLoading, retry } = reading;
  const data = loadedData(reading);
  useEffect(() => {
    if (!failure) return;
    const { message, silent } = toUserMessage(failure, { fallback: failed });
    if (!silent)
      showGlobalToast(`${message}（${warning}）`, 'error', undefined, {
        label: '重试',
        onPress: () => void retry(),
      });
  }, [failure, failed, warning, retry]);
  return { ids: useMemo(() => new Set(data), [data]), isLoading };
}
