import { sendWithProgress, UPLOAD_BROKEN } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';
import { begun, type KbRebuildAnswer } from './client';
import { withKnowledgeBaseOwner } from './owner-scope';
import { kbResult, recordOf, type KbApiResult } from './result';

export interface KbUploadProgress {
  loaded: number;
  total: number;
}
type OnKbUploadProgress = (progress: KbUploadProgress) => void;

/** Each file under its place in the folder that it came from, else under its own name. */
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
  refused: string,
  onProgress?: OnKbUploadProgress,
  signal?: AbortSignal,
): Promise<KbApiResult<Data>> {
  const answer = await sendWithProgress(path, form, {
    query: withKnowledgeBaseOwner(),
    ...(onProgress ? { onProgress: (loaded, total) => onProgress({ loaded, total }) } : {}),
    ...(signal ? { signal } : {}),
  });
  const result = kbResult(answer, accepted, (data) => recordOf(data) as Data | undefined);
  if (result.success) return result;
  if (answer.error === UPLOAD_BROKEN && answer.data === undefined)
    return { ...result, status: 0, error: '上传中断，请重试', networkError: true };
  return result.error === REFUSED ? { ...result, error: refused } : result;
}

/** Stores files at the service; `enrichKnowledgeBase` then has them read. */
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
  begun(
    () =>
      xhrPostKbForm<KbRebuildAnswer>(
        '/kb/rebuild/upload',
        formOf(files, paths),
        [200, 202],
        '重新构建没有提交成功，请稍后重试',
        onProgress,
        signal,
      ),
    (task) => ({ task }),
  );
