import { Minus, PanelLeftClose, PanelLeftOpen, RotateCw, Square, X } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import type { HostBridge } from '@/platform/host-contract';
import { isElectron } from '@/platform/platform';
import { useMainSidebarVisibility } from '../sidebar/visibility';
import { useDesktopUpdate } from '../updates/update-store';
import { useIsMaximized } from './use-is-maximized';
import styles from './title-bar.module.css';

export const TITLE_BAR_HEIGHT = 40;
/** The sidebar's background, so that both look like one surface in light and dark themes. */
const TITLE_BAR_BACKGROUND = 'var(--c-bg-2)';

/** The host's bridge; undefined if the page has none that can send requests. */
export const getElectronWindowAPI = (): HostBridge | undefined =>
  typeof window !== 'undefined' && typeof window.hostBridge?.invoke === 'function'
    ? window.hostBridge
    : undefined;

type WindowChannel = 'window-minimize' | 'window-maximize' | 'window-close';
function sendCommand(channel: WindowChannel): void {
  getElectronWindowAPI()
    ?.invoke(channel)
    .catch((error: unknown) => console.error(`[desktop-titlebar] ${channel} failed:`, error));
}

/** The title bar of the frameless window; empty outside the desktop client. */
export function DesktopWindowTitleBar() {
  if (!isElectron() || !getElectronWindowAPI()) return null;
  return (
    <header className={styles.bar} style={{ height: TITLE_BAR_HEIGHT, background: TITLE_BAR_BACKGROUND }}>
      <div className={styles.group}>
        <SidebarToggle />
        <BarButton label="刷新页面" onPress={() => window.location.reload()}>
          <RotateCw size={15} />
        </BarButton>
      </div>
      <div className={styles.spacer} />
      <UpdateArea />
      <div className={styles.group}>
        <BarButton label="最小化" onPress={() => sendCommand('window-minimize')}>
          <Minus size={16} />
        </BarButton>
        <MaximizeButton />
        <BarButton label="关闭" className={styles.close} onPress={() => sendCommand('window-close')}>
          <X size={17} />
        </BarButton>
      </div>
    </header>
  );
}

interface BarButtonProps {
  label: string;
  onPress: () => void;
  className?: string | undefined;
  children: React.ReactNode;
}
const BarButton = ({ label, onPress, className = '', children }: BarButtonProps) => (
  <GeneralPressable
    accessibilityLabel={label}
    onPress={onPress}
    focusRing="inset"
    className={`${styles.button} ${className}`}
  >
    {children}
  </GeneralPressable>
);

function SidebarToggle() {
  const { visible, toggle } = useMainSidebarVisibility();
  return (
    <BarButton label={visible ? '收起侧边栏' : '展开侧边栏'} onPress={toggle}>
      {visible ? <PanelLeftClose size={17} /> : <PanelLeftOpen size={17} />}
    </BarButton>
  );
}

function MaximizeButton() {
  const isMaximized = useIsMaximized();
  return (
    <BarButton label={isMaximized ? '还原' : '最大化'} onPress={() => sendCommand('window-maximize')}>
      {isMaximized ? <RestoreIcon /> : <Square size={13} />}
    </BarButton>
  );
}

/** Two overlapping windows, the usual icon for restoring a maximised one. */
const RestoreIcon = () => (
  <svg width="13" height="13" viewBox="0 0 13 13" fill="none" stroke="currentColor" aria-hidden>
    <rect x="1" y="3.500" width="8.500" height="8.500" rx="1.500" />
    <path d="M4 3.500V2.500A1.500 1.500 0 0 1 5.500 1h5A1.500 1.500 0 0 1 12 2.500v5A1.500 1.500 0 0 1 10.500 9h-1" />
  </svg>
);

function UpdateArea() {
  const isInstalling = useDesktopUpdate((update) => update.shouldShowInstallingToast);
  const isDeferred = useDesktopUpdate((update) => update.shouldShowDeferredInstallButton);
  const installUpdate = useDesktopUpdate((update) => update.installUpdate);
  if (isInstalling)
    return (
      <span className={styles.installing} role="status">
        正在准备安装，请留意安装向导窗口
      </span>
    );
  if (!isDeferred) return null;
  return (
    <GeneralPressable className={styles.update} onPress={() => void installUpdate()}>
      立即更新
    </GeneralPressable>
  );
}
