import { requestFile } from '@/conversation/library/file-bytes';
import { withQuery } from '@/core/http/query';
import { withKnowledgeBaseOwner } from './owner-scope';

/** Reads a stored image; null after a failure. */
export async function getKnowledgeBaseAsset(path: string, file = { name: path }): Promise<Blob | null> {
  const response = await requestFile(withQuery('/kb/asset', withKnowledgeBaseOwner({ path })), file);
  return (await response?.blob().catch(() => null)) ?? null;
}
