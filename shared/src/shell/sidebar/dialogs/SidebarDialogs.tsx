import { Suspense, useEffect, useState, type ReactNode } from 'react';
import { getEnvVar } from '@/core/settings';
import { getGlobalStorageManager } from '@/core/storage';
import { serviceWebAddress } from '@/core/web-address';
import { useCreditStore } from '@/credit/store';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { GeneralModal } from '@/design/controls/modal';
import { suspendAutoOpen } from '@/platform/auto-open';
import { lazyPart } from '@/platform/lazy-part';
import { useAutoPopupSlot, useNavigationUIContext } from '@/routing/navigation-ui';
import { readPageQuery } from '@/routing/web-path';
import { useNavigationContext } from '@/navigation/navigation-context';
import { CreditDetailModal, CreditModal, UrlPreviewOverlay } from '../../slots';
import { DeleteChatDialog } from '../chats/DeleteChatDialog';
import { RenameChatDialog } from '../chats/RenameChatDialog';
import { useSidebar, useSidebarStore } from '../sidebar-store';
import { DialogsBoundary } from './DialogsBoundary';
import { Invitation } from './Invitation';
import { useSyncDialogsWithAddress } from './use-sync-dialogs-with-address';
import { useSystemNotice } from './use-system-notice';

const FeedbackPanel = lazyPart(async () => (await import('@/feedback/FeedbackPanel')).FeedbackPanel);
const EnterpriseCodeDialog = lazyPart(
  async () => (await import('./EnterpriseCodeDialog')).EnterpriseCodeDialog,
);
const SystemNoticeDialog = lazyPart(async () => (await import('./SystemNoticeDialog')).SystemNoticeDialog);

/** A stored value that older versions left behind. */
const OLD_MARKER = 'FREE_POINTS_POPOVER_DISMISSED';

/**
 * The account's dialogs. They open from the sidebar because most screens have it. Dialogs that open
 * automatically wait for each other and keep their turn while hidden.
 */
export function SidebarDialogs({ hidden }: { hidden: boolean }) {
  const showsNotice = useSystemNotice(SystemNoticeDialog.preload);
  const showsRequested = useShowsRequested();
  useSyncDialogsWithAddress();
  useEffect(() => {
    getGlobalStorageManager()
      .remove(OLD_MARKER)
      .catch(() => undefined);
  }, []);

  return (
    <>
      <LazyDialogs>
        <Invitation mayShow={showsRequested && !hidden} />
        {hidden ? null : (
          <>
            <FooterDialogs />
            <MembershipPage />
            {showsNotice ? <Notice /> : null}
            {showsRequested ? <MembershipCenter /> : null}
          </>
        )}
      </LazyDialogs>
      {hidden ? null : (
        <>
          <RenameChatDialog />
          <DeleteChatDialog />
        </>
      )}
    </>
  );
}

/** Handles loading and errors of dialogs whose code is loaded on demand. */
function LazyDialogs({ children }: { children: ReactNode }) {
  const sidebar = useSidebarStore();
  const isOpen = useSidebar((state) => state.dialog !== null);
  const isOtherOpen = useNavigationUIContext(
    (state) => state.creditModalOpen || state.invitationModalOpen || state.membershipWebPreviewUrl !== null,
  );
  const setCreditOpen = useNavigationUIContext((state) => state.setCreditModalOpen);
  const setInvitationOpen = useNavigationUIContext((state) => state.setInvitationModalOpen);
  const setPreviewUrl = useNavigationUIContext((state) => state.setMembershipWebPreviewUrl);
  const closeAll = () => {
    sidebar.setState({ dialog: null });
    setCreditOpen(false);
    setInvitationOpen(false);
    setPreviewUrl(null);
  };
  return (
    <DialogsBoundary isRequested={isOpen || isOtherOpen} onFailure={closeAll}>
      <Suspense fallback={<DialogLoading />}>{children}</Suspense>
    </DialogsBoundary>
  );
}

/**
 * Whether the membership centre or the invitation may show. After a press they open immediately; when requested
 * by the address they wait for other automatic dialogs.
 */
function useShowsRequested(): boolean {
  const isRequested = useNavigationUIContext((state) => state.creditModalOpen || state.invitationModalOpen);
  const [wasRequested, setWasRequested] = useState(false);
  const [isPressed, setPressed] = useState(false);
  if (wasRequested !== isRequested) {
    setWasRequested(isRequested);
    // After a press the address changes later.
    setPressed(isRequested && readPageQuery('modal') === null);
  }
  return useAutoPopupSlot('url_deeplink', isRequested) || isPressed;
}

/** Keeps automatic dialogs closed while a requested dialog loads. */
function DialogLoading() {
  useEffect(suspendAutoOpen, []);
  return null;
}

/** Dialogs that the user opens from the footer and its menu. */
function FooterDialogs() {
  const sidebar = useSidebarStore();
  const dialog = useSidebar((state) => state.dialog);
  const openExternal = useOpenExternalUrl();
  // Stays mounted after the first opening, as it may still be sending.
  const [hasFeedback, setHasFeedback] = useState(false);
  if (dialog === 'feedback' && !hasFeedback) setHasFeedback(true);
  const close = () => sidebar.setState({ dialog: null });
  const openHelp = () =>
    openExternal(getEnvVar('HELP_URL', '') || serviceWebAddress('/blog/vostrin-ai-bangzhu/'));
  return (
    <>
      {hasFeedback ? (
        <FeedbackPanel visible={dialog === 'feedback'} onClose={close} onOpenHelp={openHelp} />
      ) : null}
      {dialog === 'points' ? <CreditDetailModal isOpen onClose={close} /> : null}
      {dialog === 'enterprise' ? <EnterpriseCodeDialog onClose={close} /> : null}
    </>
  );
}

function MembershipPage() {
  const url = useNavigationUIContext((state) => state.membershipWebPreviewUrl);
  const setUrl = useNavigationUIContext((state) => state.setMembershipWebPreviewUrl);
  const credit = useCreditStore();
  const close = () => {
    setUrl(null);
    // The user may have bought something on that page.
    void credit.getState().refreshBackgroundCheckQuota();
    void import('@/credit/membership-page').then((page) => page.refreshAfterPayment(credit));
  };
  return url ? <UrlPreviewOverlay url={url} title="会员中心" isMobile={false} onClose={close} /> : null;
}

function Notice() {
  const notice = useNavigationContext((state) => state.notification);
  const setOpen = useNavigationUIContext((state) => state.setNotificationModalOpen);
  return notice ? <SystemNoticeDialog notice={notice} onClose={() => setOpen(false)} /> : null;
}

/** The membership centre, a dialog on the web, which the address can open too. */
function MembershipCenter() {
  const isOpen = useNavigationUIContext((state) => state.creditModalOpen && !state.invitationModalOpen);
  const setOpen = useNavigationUIContext((state) => state.setCreditModalOpen);
  const close = () => setOpen(false);
  return (
    <GeneralModal
      visible={isOpen}
      onClose={close}
      accessibilityLabel="会员中心"
      glass
      showButton={false}
      contentPadding={0}
      maxWidth="98%"
      formContent={<CreditModal onClose={close} />}
    />
  );
}
