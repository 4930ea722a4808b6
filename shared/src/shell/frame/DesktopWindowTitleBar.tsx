import { Copy, Minus, PanelLeftClose, RotateCw, X } from 'lucide-react';
import type { HostBridge } from '@/platform/host-contract';
import { isElectron } from '@/platform/platform';
import styles from './title-bar.module.css';

export const TITLE_BAR_HEIGHT = 40;

/** The host's bridge, where the page has one that can ask. */
export const getElectronWindowAPI = (): HostBridge | undefined =>
  typeof window !== 'undefined' && typeof window.hostBridge?.invoke === 'function'
    ? window.hostBridge
    : undefined;

type WindowChannel = 'window-minimize' | 'window-maximize' | 'window-close';
function command(channel: WindowChannel): void {
  getElectronWindowAPI()
    ?.invoke(channel)
    .catch((error: unknown) => console.error(`[desktop-titlebar] ${channel} failed:`, error));
}

/** The frameless window's own title bar; nothing outside the desktop host. */
export function DesktopWindowTitleBar() {
  if (!isElectron() || !getElectronWindowAPI()) return null;
  return (
    <header className={styles.bar} style={{ height: TITLE_BAR_HEIGHT }}>
      <div className={styles.group}>
        <button type="button" aria-label="收起侧边栏">
          <PanelLeftClose size={18} />
        </button>
        <button type="button" aria-label="刷新页面" onClick={() => window.location.reload()}>
          <RotateCw size={16} />
        </button>
      </div>
      <div className={styles.spacer} />
      <div className={styles.group}>
        <button type="button" aria-label="最小化" onClick={() => command('window-minimize')}>
          <Minus size={16} />
        </button>
        <button type="button" aria-label="最大化" onClick={() => command('window-maximize')}>
          <Copy size={14} className={styles.flipped} />
        </button>
        <button
          type="button"
          aria-label="关闭"
          className={styles.close}
          onClick={() => command('window-close')}
        >
          <X size={17} />
        </button>
      </div>
    </header>
  );
}
