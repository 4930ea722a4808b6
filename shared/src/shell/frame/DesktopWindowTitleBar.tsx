import { Minus, PanelLeftClose, PanelLeftOpen, RotateCw, Square, X } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import type { HostBridge } from '@/platform/host-contract';
import { isElectron } from '@/platform/platform';
import { useMainSidebarVisibility } from '../sidebar/visibility';
import { useDesktopUpdate } from '../updates/update-store';
import { RestoreIcon } from './RestoreIcon';
import { useFillsScreen } from './use-fills-screen';
import styles from './title-bar.module.css';

export const TITLE_BAR_HEIGHT = 40;
/** The sidebar's ground, so that both are one surface in either palette. */
export const TITLE_BAR_BACKGROUND = 'var(--c-bg-2)';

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
        <BarButton label="最小化" onPress={() => command('window-minimize')}>
          <Minus size={16} />
        </BarButton>
        <MaximizeButton />
        <BarButton label="关闭" className={styles.close} onPress={() => command('window-close')}>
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
  const isMaximized = useFillsScreen();
  return (
    <BarButton label={isMaximized ? '还原' : '最大化'} onPress={() => command('window-maximize')}>
      {isMaximized ? <RestoreIcon /> : <Square size={13} />}
    </BarButton>
  );
}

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
