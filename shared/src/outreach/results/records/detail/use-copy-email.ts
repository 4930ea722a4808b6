import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';

export function useCopyEmail(email: string | undefined): () => Promise<void> {
  const toast = useToast();
  return async () => {
    if (await copyTextCrossPlatform(email ?? '')) toast.success('已复制客户邮箱');
    else toast.error('复制失败，请手动选择文本后复制');
  };
}
