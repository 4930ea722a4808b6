import {
  buildAgentResourcePath,
  PUBLIC_RESOURCE_BUCKET,
  uploadFileWithProgress,
  type ApiResult,
} from '@/core/http';

/** Uploads a file for agents, or an image for their mails; returns its path in the public bucket. */
export async function uploadAgentResource(
  userId: string,
  file: File,
  onProgress?: (percent: number) => void,
): Promise<ApiResult<string>> {
  const path = buildAgentResourcePath(userId, file.name);
  const response = await uploadFileWithProgress({
    bucket: PUBLIC_RESOURCE_BUCKET,
    path,
    file,
    options: { cacheControl: '3600', upsert: true },
    ...(onProgress && { onProgress }),
  });
  return response.error === undefined ? { ...response, data: path } : response;
}
