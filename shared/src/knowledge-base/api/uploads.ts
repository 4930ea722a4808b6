import { sendWithProgress, UPLOAD_BROKEN } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';
import { startTask, type KbRebuildResponse } from './client';
import { withKnowledgeBaseOwner } from './owner-scope';
import { toKbResult, recordOrUndefined, type KbApiResult } from './result';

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

async function xhrPostKbForm<Data extends object>(
  path: string,
  form: FormData,
  accepted: readonly number[],
  refusedText: string,
  onProgress?: OnKbUploadProgress,
  signal?: AbortSignal,
): Promise<KbApiResult<Data>> {
  const response = await sendWithProgress(path, form, {
    query: withKnowledgeBaseOwner(),
    ...(onProgress ? { onProgress: (loaded, total) => onProgress({ loaded, total }) } : {}),
    ...(signal ? { signal } : {}),
  });
  const result = toKbResult(response, accepted, (data) => recordOrUndefined(data) as Data | undefined);
  if (result.success) return result;
  if (response.error === UPLOAD_BROKEN && response.data === undefined)
    return { ...result, status: 0, error: '上传中断，请重试', networkError: true };
  return result.error === REFUSED ? { ...result, error: refusedText } : result;
}

/** Uploads files; `enrichKnowledgeBase` then adds them to the knowledge base. */
export const uploadKnowledgeBaseFilesWithProgress = (
  files: readonly File[],
  paths: readonly string[] = [],
  onProgress?: OnKbUploadProgress,
) =>
  xhrPostKbForm<{ uploadId?: string | null }>(
    '/kb/uploads',
    formOf(files, paths),
    [200, 201],
    '上传失败，请稍后重试',
    onProgress,
  );

export const rebuildKnowledgeBaseFromFilesWithProgress = (
  files: readonly File[],
  paths: readonly string[] = [],
  onProgress?: OnKbUploadProgress,
  signal?: AbortSignal,
) =>
  startTask(
    () =>
      xhrPostKbForm<KbRebuildResponse>(
        '/kb/rebuild/upload',
        formOf(files, paths),
        [200, 202],
        '重新构建没有提交成功，请稍后重试',
        onProgress,
        signal,
      ),
    (task) => ({ task }),
  );
