import { NoticeButton, NoticeCard } from './NoticeCard';
import styles from './notices.module.css';

interface Props {
  error: string | null;
  onRetry: () => unknown;
  onDownload: () => unknown;
  onClose: () => unknown;
}

/** Shows why an update failed, with a retry and a link to the installer. */
export const DesktopUpdateToast = ({ error, onRetry, onDownload, onClose }: Props) => (
  <NoticeCard
    role="alert"
    onClose={onClose}
    actions={<NoticeButton text="重试下载" primary onPress={onRetry} />}
  >
    {error ? <p>{error}</p> : null}
    <p>
      下载出现问题，可以重试或者到官网进行
      <button type="button" className={styles.link} onClick={() => onDownload()}>
        下载
      </button>
      。
    </p>
  </NoticeCard>
);
