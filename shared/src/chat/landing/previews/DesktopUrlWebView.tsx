import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { assignPagesToUser, PAGES_PARTITION } from '@/core/auth/embedded-pages';
import styles from './link-preview.module.css';

/** False where something else plays the host. */
export const canEmbedPages = (): boolean => 'loadURL' in document.createElement('webview');

interface DesktopUrlWebViewProps {
  url: string;
  onLoadingChange: (isLoading: boolean) => void;
}

/** A page in a browser surface of the host, which sees neither the client nor the host. */
export function DesktopUrlWebView({ url, onLoadingChange }: DesktopUrlWebViewProps) {
  const box = useRef<HTMLDivElement>(null);
  const user = useAuthContext((state) => state.authData?.userId ?? null);
  const report = useEffectEvent(onLoadingChange);
  useEffect(() => {
    // By hand: before an update is installed the surface is taken out of the page, which React would not survive.
    const surface = document.createElement('webview');
    surface.setAttribute('partition', PAGES_PARTITION);
    // Without it the page's links to new windows do nothing; with it the host decides, and opens the browser.
    surface.setAttribute('allowpopups', '');
    surface.setAttribute('src', url);
    const started = () => report(true);
    const ended = () => report(false);
    surface.addEventListener('did-start-loading', started);
    for (const end of ['did-stop-loading', 'did-fail-load']) surface.addEventListener(end, ended);
    let isGone = false;
    void assignPagesToUser(user).then((isOurs) => {
      if (isGone) return;
      if (isOurs) box.current?.append(surface);
      else ended();
    });
    return () => {
      isGone = true;
      surface.remove();
    };
  }, [url, user]);
  return <div ref={box} className={styles.page} />;
}
