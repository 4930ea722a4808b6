import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { useOnReturn } from '@/platform/use-on-return';
import { getKnowledgeBasePage } from '../api/client';

/**
 * A page or a business document. Another `refreshToken` reads it anew; what is being read stays until then, unless it
 * has been deleted.
 */
export function useKbPage(path: string | null, refreshToken = 0) {
  const page = useReading(path ? ['knowledge base', 'page', path] : null, () =>
    getKnowledgeBasePage(path ?? ''),
  );
  const { failure, retry } = page;
  const data = failure?.status === 404 ? undefined : page.data;
  const read = useRef(refreshToken);
  useEffect(() => {
    if (read.current === refreshToken) return;
    read.current = refreshToken;
    void retry();
  }, [refreshToken, retry]);
  // It may have been changed on another device. The reader keeps their place.
  useOnReturn(retry);

  // The notice above the text may be out of sight for whoever waits for a change further down.
  const [first] = useState(refreshToken);
  const hasFailed = data !== undefined && failure !== null;
  const tell = useEffectEvent(() => {
    if (refreshToken !== first) showGlobalToast('更新失败，稍后重试', 'info');
  });
  useEffect(() => {
    if (hasFailed) tell();
  }, [hasFailed]);
  return { ...page, data };
}
