import type { FileReference } from '../types';

export const DEFAULT_REFERENCE_LIMIT = 5;

export const REFERENCE_SOURCE_LABEL: Record<FileReference['source'], string> = {
  kb: '档案文件',
  report: '报告',
  attachment: '对话附件',
};

/** Identifies the file of a reference. */
export function referenceUid({ kb_path, file_id, key }: FileReference): string {
  return kb_path ? `kb:${kb_path}` : `file:${file_id ?? key ?? ''}`;
}
export const isSameReference = (one: FileReference, other: FileReference): boolean =>
  referenceUid(one) === referenceUid(other);

export const toggleFileReference = (files: readonly FileReference[], file: FileReference): FileReference[] =>
  files.some((other) => isSameReference(other, file))
    ? files.filter((other) => !isSameReference(other, file))
    : [...files, file];

export function referenceLimitOf(limits: { maxReferences?: unknown } | null | undefined): number {
  const limit = limits?.maxReferences;
  return typeof limit === 'number' && Number.isFinite(limit) && limit >= 1
    ? Math.floor(limit)
    : DEFAULT_REFERENCE_LIMIT;
}

let latestLimit = DEFAULT_REFERENCE_LIMIT;
/** The maximum number of references, as last sent by the service. */
export const referenceLimit = (): number => latestLimit;
export function saveReferenceLimit(limits: Parameters<typeof referenceLimitOf>[0]): void {
  latestLimit = referenceLimitOf(limits);
}
