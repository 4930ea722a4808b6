import { UPLOAD_BROKEN, sendChange, type ApiResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';
import { newTask, type KbRebuildResponse } from './client';
import { withKnowledgeBaseOwner } from './owner-scope';
import { changed, recordOrUndefined, toKbResult, type KbApiResult } from './result';

export interface KbUploadProgress {
  loaded: number;
  total: number;
}
type OnKbUploadProgress = (progress: KbUploadProgress) => void;

/** Names each file by its path in the selected folder, else by its own name. */
function formOf(files: readonly File[], paths: readonly string[]): FormData {
  const form = new FormData();
  for (const [index, file] of files.entries()) form.append('files', file, paths[index] || file.name);
  if (paths.length) form.append('paths', JSON.stringify(paths));
  return form;
}

/** Options of `sendChange` for a form with files. */
const uploading = <Data extends object>(
  accepted: readonly number[],
  refusedText: string,
  onProgress?: OnKbUploadProgress,
) => ({
  query: withKnowledgeBaseOwner(),
  upload: { onProgress: (loaded: number, total: number) => onProgress?.({ loaded, total }) },
  parse(response: ApiResult): KbApiResult<Data> {
    const result = toKbResult(response, accepted, (data) => recordOrUndefined(data) as Data | undefined);
    if (result.success) return result;
    if (response.error === UPLOAD_BROKEN && response.data === undefined)
      return { ...result, status: 0, error: '上传中断，请重试', networkError: true };
    return result.error === REFUSED ? { ...result, error: refusedText } : result;
  },
});

/** Uploads files; `enrichKnowledgeBase` then adds them to the knowledge base. The service deletes files that it does not add. */
export const uploadKnowledgeBaseFilesWithProgress = async (
  files: readonly File[],
  paths: readonly string[] = [],
  onProgress?: OnKbUploadProgress,
) =>
  changed(
    await sendChange(
      'POST',
      '/kb/uploads',
      formOf(files, paths),
      'bestEffort',
      uploading<{ uploadId?: string | null }>([200, 201], '上传失败，请稍后重试', onProgress),
    ),
  );

export const rebuildKnowledgeBaseFromFilesWithProgress = async (
  files: readonly File[],
  paths: readonly string[] = [],
  onProgress?: OnKbUploadProgress,
  signal?: AbortSignal,
) =>
  changed(
    await sendChange(
      'POST',
      '/kb/rebuild/upload',
      formOf(files, paths),
      newTask((task): KbRebuildResponse => ({ task })),
      {
        ...uploading<KbRebuildResponse>([200, 202], '重新构建没有提交成功，请稍后重试', onProgress),
        signal,
      },
    ),
  );
