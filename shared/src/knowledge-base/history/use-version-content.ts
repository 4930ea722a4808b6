import { useReading } from '@/core/reading';
import { getKnowledgeBaseFileVersionContent } from '../api/client';

interface Version {
  fileId?: string | null | undefined;
  path: string;
  versionId: string;
}

/** The text of one version. It never changes, so it is read once. */
export const useVersionContent = (version: Version | null) =>
  useReading(
    version && ['knowledge base', 'version', version.fileId || version.path, version.versionId],
    () => getKnowledgeBaseFileVersionContent(version as Version),
    { freshForMs: Infinity },
  );
