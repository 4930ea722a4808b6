import { Suspense, useEffect, useRef, type CSSProperties } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { lazyPart } from '@/platform/lazy-part';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { DesktopUpdateInstallingToast } from '../../updates/DesktopUpdateInstallingToast';
import { DesktopUpdateReadyDialog } from '../../updates/DesktopUpdateReadyDialog';
import { DesktopUpdateToast } from '../../updates/DesktopUpdateToast';
import { useDesktopUpdate } from '../../updates/update-store';
import { useWebVersionUpdate } from '../../updates/use-web-version-update';
import { COLLAPSED_SIDEBAR_WIDTH, MIN_SIDEBAR_WIDTH } from '../frame/sidebar-sizes';
import { useSidebar } from '../sidebar-store';
import { useMainSidebarVisibility } from '../visibility';
import { CreditNotices } from './CreditNotices';
import styles from './notices.module.css';

/** Loaded on demand, as it includes the Markdown renderer. */
const WebVersionUpdateNotice = lazyPart(
  async () => (await import('../../updates/WebVersionUpdateNotice')).WebVersionUpdateNotice,
);

const GAP = 12;

/** Notices beside the bottom of the sidebar: updates first, then points. */
export function NoticeStack() {
  const { visible } = useMainSidebarVisibility();
  const isCovered = useNavigationUIContext((state) => state.casePreviewOpen);
  const dockedWidth = useSidebar((state) => state.width);
  // Same limits as for the docked sidebar in `frame.module.css`.
  const docked = `min(${dockedWidth}px, max(${MIN_SIDEBAR_WIDTH}px, 100vw - 400px))`;
  const left = visible ? `calc(${docked} + ${GAP}px)` : `${isCovered ? 16 : COLLAPSED_SIDEBAR_WIDTH + GAP}px`;
  const width = Math.min(560, Math.max(280, (visible ? dockedWidth : 300) - 40));
  const stack = useRef<HTMLDivElement>(null);
  const setNoticesHeight = useNavigationUIContext((state) => state.setNoticesHeight);
  useOnLayout(stack, ({ nativeEvent }) => setNoticesHeight(nativeEvent.layout.height));
  useEffect(() => () => setNoticesHeight(0), [setNoticesHeight]);
  return (
    <div ref={stack} className={styles.stack} style={{ '--notices-left': left, width } as CSSProperties}>
      <DesktopUpdates />
      <WebUpdate />
      <CreditNotices />
    </div>
  );
}

function DesktopUpdates() {
  const update = useDesktopUpdate();
  return (
    <>
      {update.shouldShowInstallingToast ? <DesktopUpdateInstallingToast /> : null}
      {update.shouldShowReadyDialog ? (
        <DesktopUpdateReadyDialog
          version={update.readyVersion}
          onInstall={update.installUpdate}
          onCancel={update.dismissReady}
        />
      ) : null}
      {update.shouldShowErrorToast ? (
        <DesktopUpdateToast
          error={update.error}
          onRetry={update.retryUpdate}
          onDownload={update.openDownloadUrl}
          onClose={update.dismissError}
        />
      ) : null}
    </>
  );
}

function WebUpdate() {
  const { update, refresh, dismiss } = useWebVersionUpdate();
  return update ? (
    <Suspense>
      <WebVersionUpdateNotice
        version={update.version}
        changelog={update.changelog}
        onRefresh={refresh}
        onDismiss={dismiss}
      />
    </Suspense>
  ) : null;
}
