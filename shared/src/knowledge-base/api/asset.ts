import { requestFile } from '@/conversation/library/file-bytes';
import { withQuery } from '@/core/http/query';
import { withKnowledgeBaseOwner } from './owner-scope';

/** Reads a file of the knowledge base, usually a picture; null after a failure. */
export const getKnowledgeBaseAsset = async (path: string, file = { name: path }): Promise<Blob | null> =>
  (await requestFile(withQuery('/kb/asset', withKnowledgeBaseOwner({ path })), file))?.content ?? null;
