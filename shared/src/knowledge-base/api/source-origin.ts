import { apiCall } from '@/core/http';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { getKnowledgeBaseOwnerUserId, withKnowledgeBaseOwner } from './owner-scope';
import { toKbResult, recordOrUndefined } from './result';

/** Origins by owner and path; null if the service knows none. */
const cache = new Map<string, string | null>();

/** Returns the web address of a stored source. Failures are not cached. */
export async function getKnowledgeBaseSourceOrigin(sourcePath: string): Promise<string | null> {
  const path = sourcePath.trim();
  if (!path) return null;
  const owner = getKnowledgeBaseOwnerUserId() ?? (await getGlobalAuthTokenStorage().getUserId()) ?? '';
  const key = `${owner}:${path}`;
  const cached = cache.get(key);
  if (cached !== undefined) return cached;

  const response = await apiCall('/kb/source-origin', {}, withKnowledgeBaseOwner({ path }));
  const result = toKbResult(response, [200], (data) => recordOrUndefined(data)?.['url']);
  if (!result.success) return null;
  const url = typeof result.data === 'string' ? result.data.trim() : '';
  const origin = /^https?:\/\//i.test(url) ? url : null;
  cache.set(key, origin);
  return origin;
}
