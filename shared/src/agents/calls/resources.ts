import {
  buildAgentResourcePath,
  PUBLIC_RESOURCE_BUCKET,
  uploadFileWithProgress,
  type ApiResult,
} from '@/core/http';

/** Puts a file of the user's where agents find it; gives its path in the public bucket. */
export async function uploadAgentResource(
  userId: string,
  file: File,
  onProgress?: (percent: number) => void,
): Promise<ApiResult<string>> {
  const path = buildAgentResourcePath(userId, file.name);
  const answer = await uploadFileWithProgress({
    bucket: PUBLIC_RESOURCE_BUCKET,
    path,
    file,
    options: { cacheControl: '3600', upsert: true },
    ...(onProgress && { onProgress }),
  });
  return answer.error === undefined ? { ...answer, data: path } : answer;
}
