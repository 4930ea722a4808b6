import { Button } from '../button';
import { GeneralModal } from '../modal/GeneralModal';
import { buildFallbackUrls, openUrlDirect, resolveAddress } from './address';
import styles from './external-link.module.css';

interface ExternalLinkConfirmModalProps {
  visible: boolean;
  url: string;
  /** The site is known to be unreachable from the user's network. */
  unreachable?: boolean;
  /** Shows the warning and the alternative addresses. */
  showLinkHints?: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

export function ExternalLinkConfirmModal({
  visible,
  url,
  unreachable = false,
  showLinkHints = true,
  onClose,
  onConfirm,
}: ExternalLinkConfirmModalProps) {
  const others = showLinkHints ? buildFallbackUrls(url).map(resolveAddress) : [];
  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      accessibilityLabel="即将离开澜策AI"
      showButton={false}
      contentPadding={0}
      width={420}
      maxWidth="92%"
      animationType="none"
      suppressInitialBackdropPressMs={320}
      formContent={
        <div className={styles['content']}>
          <div className={styles['heading']}>
            <h2>即将离开澜策AI</h2>
            <p>您即将离开澜策AI，请注意您的账号和财产安全。</p>
          </div>
          <div className={styles['address']}>{resolveAddress(url)}</div>
          {showLinkHints && unreachable ? (
            <p className={styles['warning']}>注意：该链接在国内网络环境可能无法正常访问</p>
          ) : null}
          {others.length > 0 ? (
            <div className={styles['others']}>
              <p>如果该链接无法访问，可以尝试访问以下链接：</p>
              {others.map((other) => (
                <a
                  key={other}
                  href={other}
                  onClick={(event) => {
                    event.preventDefault();
                    openUrlDirect(other);
                  }}
                >
                  {other}
                </a>
              ))}
            </div>
          ) : null}
          <div className={styles['buttons']}>
            <Button onClick={onClose}>返回上一页</Button>
            <Button tone="primary" onClick={onConfirm}>
              继续访问
            </Button>
          </div>
        </div>
      }
    />
  );
}
