import { uploadAgentResource } from '@/agents/calls/resources';
import { buildPublicObjectUrl, PUBLIC_RESOURCE_BUCKET, type FailedResult } from '@/core/http';
import {
  MAX_SIGNATURE_IMAGE_BYTES,
  MAX_SIGNATURE_IMAGE_MB,
  SIGIMG_PREFIX,
  SIGNATURE_IMAGE_TYPES,
} from '@/design/mail-html/signature';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isValidImage, pickFiles } from '@/platform/files';
import { Platform } from '@/platform/platform';

interface AgentImageRequest {
  /** An image from the clipboard. Without it a file dialog opens. */
  pasted?: File | undefined;
  userId: string | null | undefined;
  /** "placeholder" for signatures: the service replaces it with the image when it sends the mail. */
  returnFormat: 'placeholder' | 'publicUrl';
  /** Names the image in messages. */
  label?: string;
  onWarning: (text: string) => void;
  onError: (text: string) => void;
  /** Called in place of `onError` when the upload fails. */
  onErrorResult?: (failure: FailedResult, fallback: string) => void;
  onSuccess?: (text: string) => void;
  onUploading?: ((isUploading: boolean) => void) | undefined;
}

async function chooseFile(accept: string): Promise<File | undefined> {
  const picked = await pickFiles({ accept });
  return picked.canceled ? undefined : picked.files[0];
}

/** Uploads one image and returns its reference for a mail. Null: cancelled, or a message was shown. */
export async function pickAndUploadAgentImage(request: AgentImageRequest): Promise<string | null> {
  const { userId, label = '图片', onWarning, onError } = request;
  const warn = (text: string) => {
    onWarning(label + text);
    return null;
  };
  if (Platform.OS !== 'web') return warn('上传暂仅支持网页端');
  if (!userId) {
    onError('请先登录');
    return null;
  }
  const types: readonly string[] = SIGNATURE_IMAGE_TYPES;
  const file = request.pasted ?? (await chooseFile(types.join(',')));
  if (!file) return null;
  const unsupported = '仅支持 PNG / JPG / WebP';
  if (file.type && !types.includes(file.type)) return warn(unsupported);
  if (file.size > MAX_SIGNATURE_IMAGE_BYTES) return warn(`不能超过 ${MAX_SIGNATURE_IMAGE_MB}MB`);

  request.onUploading?.(true);
  // Customers would receive a damaged file as a broken image.
  const response = (await isValidImage(file)) ? await uploadAgentResource(userId, file) : null;
  // Deferred, so that the caller has inserted the image when the upload counts as finished.
  setTimeout(() => request.onUploading?.(false));
  if (!response) return warn(unsupported);
  if (response.error !== undefined) {
    const fallback = `${label}上传失败`;
    if (request.onErrorResult) request.onErrorResult(response, fallback);
    else onError(response.error || fallback);
    return null;
  }
  request.onSuccess?.(`${label}已上传`);
  return request.returnFormat === 'placeholder'
    ? SIGIMG_PREFIX + response.data
    : buildPublicObjectUrl(PUBLIC_RESOURCE_BUCKET, response.data);
}

let signatureUploads = 0;
/**
 * Returns whether a signature's image is still uploading, and then tells the user to wait: a signature saved now would lack the
 * image in every mail.
 */
export function mustWaitForSignatureUpload(): boolean {
  if (signatureUploads > 0) showGlobalToast('签名图片上传中，请稍候', 'warning');
  return signatureUploads > 0;
}

/** Picks and uploads an image for a signature; shows the result as a toast. */
export const pickSignatureImage = (
  userId: string | null | undefined,
  pasted?: File,
): Promise<string | null> =>
  pickAndUploadAgentImage({
    userId,
    pasted,
    returnFormat: 'placeholder',
    label: '签名图片',
    onWarning: (text) => showGlobalToast(text, 'warning'),
    onError: (text) => showGlobalToast(text, 'error'),
    onErrorResult: (failure, fallback) => showGlobalErrorNotice(failure, { fallback }),
    onSuccess: (text) => showGlobalToast(text, 'success'),
    onUploading: (isUploading) => void (signatureUploads += isUploading ? 1 : -1),
  });
