import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { assignPagesToUser, PAGES_PARTITION } from '@/core/auth/embedded-pages';
import styles from './link-preview.module.css';

/** False in browsers and tests, which have no webview. */
export const canEmbedPages = (): boolean => 'loadURL' in document.createElement('webview');

interface DesktopUrlWebViewProps {
  url: string;
  onLoadingChange: (isLoading: boolean) => void;
}

/** Shows a web page in an isolated webview of the host process, without access to the client. */
export function DesktopUrlWebView({ url, onLoadingChange }: DesktopUrlWebViewProps) {
  const box = useRef<HTMLDivElement>(null);
  const user = useAuthContext((state) => state.authData?.userId ?? null);
  const report = useEffectEvent(onLoadingChange);
  useEffect(() => {
    // Created outside React: the host removes webviews from the page before it installs an update, which
    // would crash React.
    const webview = document.createElement('webview');
    webview.setAttribute('partition', PAGES_PARTITION);
    // Lets the host process open the page's new windows in the browser; without this attribute such links do
    // nothing.
    webview.setAttribute('allowpopups', '');
    webview.setAttribute('src', url);
    const started = () => report(true);
    const ended = () => report(false);
    webview.addEventListener('did-start-loading', started);
    for (const end of ['did-stop-loading', 'did-fail-load']) webview.addEventListener(end, ended);
    let isUnmounted = false;
    void assignPagesToUser(user).then((isAssigned) => {
      if (isUnmounted) return;
      if (isAssigned) box.current?.append(webview);
      else ended();
    });
    return () => {
      isUnmounted = true;
      webview.remove();
    };
  }, [url, user]);
  return <div ref={box} className={styles.page} />;
}
