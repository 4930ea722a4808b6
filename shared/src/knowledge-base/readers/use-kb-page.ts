import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { useOnReturn } from '@/platform/use-on-return';
import { getKnowledgeBasePage } from '../api/client';

/**
 * Reads a page or a business document. A new `refreshToken` reloads it; the loaded text stays visible meanwhile, unless
 * the page has been deleted.
 */
export function useKbPage(path: string, refreshToken = 0) {
  const page = useReading(['knowledge base', 'page', path], () => getKnowledgeBasePage(path));
  const { failure, retry } = page;
  const data = failure?.status === 404 ? undefined : loadedData(page);
  const lastToken = useRef(refreshToken);
  useEffect(() => {
    if (lastToken.current === refreshToken) return;
    lastToken.current = refreshToken;
    void retry();
  }, [refreshToken, retry]);
  // The page may have been changed on another device.
  useOnReturn(retry);

  // After an edit the user may be looking at a later part of the text, where the notice above it is not visible.
  const [initialToken] = useState(refreshToken);
  const hasFailed = data !== undefined && failure !== null;
  const showFailure = useEffectEvent(() => {
    if (refreshToken !== initialToken) showGlobalToast('更新失败，稍后重试', 'info');
  });
  useEffect(() => {
    if (hasFailed) showFailure();
  }, [hasFailed]);
  return { ...page, data };
}
