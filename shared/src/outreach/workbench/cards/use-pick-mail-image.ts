import { useOptionalAuthStore } from '@/core/auth';
import type { PickImage } from '@/design/mail-html';
import { useToast } from '@/design/theme';
import { pickAndUploadAgentImage } from '../../pick-agent-image';

/** Lets the user pick a picture and uploads it to a public URL, so that customers can see it in the mail. */
export function usePickMailImage(onUploading?: (isUploading: boolean) => void): PickImage {
  const auth = useOptionalAuthStore();
  const { warning, error, success } = useToast();
  return (pasted) =>
    pickAndUploadAgentImage({
      pasted,
      userId: auth?.getState().authData?.userId,
      returnFormat: 'publicUrl',
      label: '邮件图片',
      onWarning: warning,
      onError: error,
      onSuccess: success,
      onUploading,
    });
}
