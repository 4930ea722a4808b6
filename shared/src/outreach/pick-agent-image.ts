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
  /** From the clipboard; without it the user is asked for one. */
  pasted?: File | undefined;
  userId: string | null | undefined;
  /** "placeholder" for signatures, whose pictures the service puts in place when it sends. */
  returnFormat: 'placeholder' | 'publicUrl';
  /** What it is, in messages. */
  label?: string;
  onWarning: (text: string) => void;
  onError: (text: string) => void;
  /** In place of `onError`, when the upload itself fails. */
  onErrorResult?: (failure: FailedResult, fallback: string) => void;
  onSuccess?: (text: string) => void;
  /** Hears when the upload begins and when it ends. */
  onUploading?: ((isUploading: boolean) => void) | undefined;
}

async function chooseFile(accept: string): Promise<File | undefined> {
  const picked = await pickFiles({ accept });
  return picked.canceled ? undefined : picked.files[0];
}

/** Uploads one picture and gives what stands for it in a mail. Nothing: the user has been told why. */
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
  const unknown = '仅支持 PNG / JPG / WebP';
  if (file.type && !types.includes(file.type)) return warn(unknown);
  if (file.size > MAX_SIGNATURE_IMAGE_BYTES) return warn(`不能超过 ${MAX_SIGNATURE_IMAGE_MB}MB`);

  request.onUploading?.(true);
  // Every customer would get it as a broken one.
  const answer = (await isValidImage(file)) ? await uploadAgentResource(userId, file) : null;
  // By then it stands in the text.
  setTimeout(() => request.onUploading?.(false));
  if (!answer) return warn(unknown);
  if (answer.error !== undefined) {
    const fallback = `${label}上传失败`;
    if (request.onErrorResult) request.onErrorResult(answer, fallback);
    else onError(answer.error || fallback);
    return null;
  }
  request.onSuccess?.(`${label}已上传`);
  return request.returnFormat === 'placeholder'
    ? SIGIMG_PREFIX + answer.data
    : buildPublicObjectUrl(PUBLIC_RESOURCE_BUCKET, answer.data);
}

let signatureUploads = 0;
/**
 * A signature that is saved while its picture is on its way would lack it in every mail: then the user is asked to
 * wait.
 */
export function isSignatureWhole(): boolean {
  if (signatureUploads) showGlobalToast('签名图片上传中，请稍候', 'warning');
  return signatureUploads === 0;
}

/** A picture for a signature; what comes of it is told in notices. */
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
