import { requestFile } from '@/conversation/library/file-bytes';
import { withQuery } from '@/core/http/query';
import { withKnowledgeBaseOwner } from './owner-scope';

/** The bytes of a stored picture; nothing when it could not be had. */
export async function getKnowledgeBaseAsset(path: string, file = { name: path }): Promise<Blob | null> {
  const answer = await requestFile(withQuery('/kb/asset', withKnowledgeBaseOwner({ path })), file);
  return (await answer?.blob().catch(() => null)) ?? null;
}
