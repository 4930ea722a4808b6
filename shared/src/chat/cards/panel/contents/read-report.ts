import { apiCall } from '@/core/http';

/** The text of a stored report; null when it could not be read. */
export async function readReport(key: string, mode: 'normal' | 'sharing'): Promise<string | null> {
  if (mode === 'sharing') {
    const path = key.split('/').map(encodeURIComponent).join('/');
    const { data } = await apiCall<{ content?: string }>(
      `/sharing/file/${path}`,
      {},
      null,
      'web',
      false,
      null,
      true,
    );
    return data?.content ?? null;
  }
  const { data } = await apiCall<{ data?: { content?: string } }>(
    '/background-check/reports/content',
    {},
    { key },
  );
  return data?.data?.content ?? null;
}
