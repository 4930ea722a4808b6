import { useRef, useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import styles from './selection.module.css';

interface SharingLinkModalProps {
  /** Empty if there is no link to show. */
  sharingLinkToCopy: string;
  fromBottom: boolean;
  onClose(): void;
}

/** Shows a new share link and copies it. If copying is blocked, the link is selected for manual copying. */
export function SharingLinkModal({ sharingLinkToCopy, fromBottom, onClose }: SharingLinkModalProps) {
  const isLoading = useNavigationUIContext((state) => state.globalLoading);
  const toast = useToast();
  const text = useRef<HTMLTextAreaElement>(null);
  const [isCopyBlocked, setCopyBlocked] = useState(false);

  const close = () => {
    setCopyBlocked(false);
    onClose();
  };
  async function copy(): Promise<void> {
    try {
      if (await copyTextCrossPlatform(sharingLinkToCopy)) {
        toast.success('分享链接已复制到剪贴板');
        close();
        return;
      }
      setCopyBlocked(true);
    } catch (error) {
      console.error('复制分享链接失败:', error);
      toast.error('复制失败，请稍后重试');
    }
    text.current?.focus();
    text.current?.select();
  }
  return (
    <GeneralModal
      visible={sharingLinkToCopy !== ''}
      onClose={close}
      title="分享链接已生成"
      fromBottom={fromBottom}
      singleButton
      confirmText="复制链接"
      confirmDisabled={isLoading}
      onConfirm={copy}
      formContent={
        isLoading ? (
          <div className={styles.waiting}>
            <Spinner size={20} />
            正在加载...
          </div>
        ) : (
          <div className={styles.link}>
            <p>
              {isCopyBlocked
                ? '浏览器可能阻止了自动复制，请手动复制以下内容:'
                : '链接已创建成功，点击下方按钮即可复制并发送给其他人。'}
            </p>
            <textarea ref={text} readOnly rows={3} value={sharingLinkToCopy} aria-label="分享链接" />
          </div>
        )
      }
    />
  );
}
