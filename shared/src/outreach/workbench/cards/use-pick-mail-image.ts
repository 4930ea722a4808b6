import { useOptionalAuthStore } from '@/core/auth';
import { useToast } from '@/design/theme';
import { pickAndUploadAgentImage } from '../../pick-agent-image';

/** Asks for a picture that customers can see in their mail. */
export function usePickMailImage(): () => Promise<string | null> {
  const auth = useOptionalAuthStore();
  const { warning, error, success } = useToast();
  return () =>
    pickAndUploadAgentImage({
      userId: auth?.getState().authData?.userId,
      returnFormat: 'publicUrl',
      label: '邮件图片',
      onWarning: warning,
      onError: error,
      onSuccess: success,
    });
}
