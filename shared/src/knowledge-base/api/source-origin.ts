import { apiCall } from '@/core/http';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { getKnowledgeBaseOwnerUserId, withKnowledgeBaseOwner } from './owner-scope';
import { kbResult, recordOf } from './result';

/** By owner and path. Null: the service knows none. */
const known = new Map<string, string | null>();

/** The web address that a stored source was read from. What could not be asked is asked again. */
export async function getKnowledgeBaseSourceOrigin(sourcePath: string): Promise<string | null> {
  const path = sourcePath.trim();
  if (!path) return null;
  const owner = getKnowledgeBaseOwnerUserId() ?? (await getGlobalAuthTokenStorage().getUserId()) ?? '';
  const key = `${owner}:${path}`;
  const before = known.get(key);
  if (before !== undefined) return before;

  const answer = await apiCall('/kb/source-origin', {}, withKnowledgeBaseOwner({ path }));
  const result = kbResult(answer, [200], (data) => recordOf(data)?.['url']);
  if (!result.success) return null;
  const url = typeof result.data === 'string' ? result.data.trim() : '';
  const origin = /^https?:\/\//i.test(url) ? url : null;
  known.set(key, origin);
  return origin;
}
