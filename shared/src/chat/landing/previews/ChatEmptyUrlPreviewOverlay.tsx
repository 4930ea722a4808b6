import { X } from 'lucide-react';
import { useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { isDesktopHost } from '@/platform/platform';
import { canEmbedPages, DesktopUrlWebView } from './DesktopUrlWebView';
import { isWebAddress } from '@/chat/window/previews/is-web-address';
import { PreviewFrame } from './PreviewFrame';
import styles from './link-preview.module.css';

interface ChatEmptyUrlPreviewOverlayProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose: () => void;
}

/** Shows a web page inside the client. Its address may contain a session token, so it is never logged. */
export function ChatEmptyUrlPreviewOverlay(props: ChatEmptyUrlPreviewOverlayProps) {
  const { url, title, isMobile, onClose } = props;
  return (
    <PreviewFrame title={title} isMobile={isMobile} onClose={onClose}>
      <header className={styles.bar}>
        {isMobile ? <span className={styles.balance} /> : null}
        <h2 className={styles.title}>{title}</h2>
        {isMobile ? (
          <GeneralPressable className={styles.close} accessibilityLabel="关闭" onPress={() => onClose()}>
            <X size={16} strokeWidth={2} aria-hidden />
          </GeneralPressable>
        ) : null}
      </header>
      <div className={styles.body}>
        {isWebAddress(url) ? <WebPage key={url} url={url} title={title} /> : null}
      </div>
    </PreviewFrame>
  );
}

/** Everything that signing in and paying need, but the page must not replace the client. */
const ALLOWED = [
  'allow-downloads allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox allow-presentation',
  'allow-same-origin allow-scripts allow-storage-access-by-user-activation',
  // Opens payment apps on phones.
  'allow-top-navigation-to-custom-protocols',
].join(' ');

function WebPage({ url, title }: { url: string; title: string }) {
  const [usesWebView] = useState(() => isDesktopHost() && canEmbedPages());
  const [isLoading, setLoading] = useState(true);
  // oxlint-disable-next-line react/iframe-missing-sandbox -- scripts of other origins cannot remove the sandbox
  if (!usesWebView) return <iframe className={styles.page} sandbox={ALLOWED} src={url} title={title} />;
  return (
    <>
      <DesktopUrlWebView url={url} onLoadingChange={setLoading} />
      {isLoading ? (
        <div className={styles.cover}>
          <Spinner size={36} />
        </div>
      ) : null}
    </>
  );
}
