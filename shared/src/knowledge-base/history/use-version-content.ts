import { useReading } from '@/core/reading';
import { getKnowledgeBaseFileVersionContent } from '../api/client';

interface Version {
  fileId?: string | null | undefined;
  path: string;
  versionId: string;
}

/** Reads the text of a version. Versions are immutable, so each is loaded once. */
export const useVersionContent = (version: Version | null) =>
  useReading(
    version && ['knowledge base', 'version', version.fileId || version.path, version.versionId],
    () => getKnowledgeBaseFileVersionContent(version as Version),
    { freshForMs: Infinity },
  );
