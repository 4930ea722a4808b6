import { Suspense, useEffect, useState, type ReactNode } from 'react';
import { getEnvVar } from '@/core/settings';
import { getGlobalStorageManager } from '@/core/storage';
import { serviceWebAddress } from '@/core/web-address';
import { useCreditStore } from '@/credit/store';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { GeneralModal } from '@/design/controls/modal';
import { suspendAutoOpen } from '@/design/overlay';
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
import { useDialogsOfAddress } from './use-dialogs-of-address';
import { useSystemNotice } from './use-system-notice';

const FeedbackPanel = lazyPart(async () => (await import('@/feedback/FeedbackPanel')).FeedbackPanel);
const EnterpriseCodeDialog = lazyPart(
  async () => (await import('./EnterpriseCodeDialog')).EnterpriseCodeDialog,
);
const SystemNoticeDialog = lazyPart(async () => (await import('./SystemNoticeDialog')).SystemNoticeDialog);

/** A marker that older versions left behind. */
const OLD_MARKER = 'FREE_POINTS_POPOVER_DISMISSED';

/**
 * The account's dialogs. Every business screen has the sidebar, so they open from here; those that open by
 * themselves wait for each other. While they are hidden they keep their turn.
 */
export function SidebarDialogs({ hidden }: { hidden: boolean }) {
  const showsNotice = useSystemNotice(SystemNoticeDialog.preload);
  const showsAskedFor = useAskedFor();
  useDialogsOfAddress();
  useEffect(() => {
    getGlobalStorageManager()
      .remove(OLD_MARKER)
      .catch(() => undefined);
  }, []);

  return (
    <>
      <Fetched>
        <Invitation mayShow={showsAskedFor && !hidden} />
        {hidden ? null : (
          <>
            <OpenedHere />
            <MembershipPage />
            {showsNotice ? <Notice /> : null}
            {showsAskedFor ? <Shop /> : null}
          </>
        )}
      </Fetched>
      {hidden ? null : (
        <>
          <RenameChatDialog />
          <DeleteChatDialog />
        </>
      )}
    </>
  );
}

/** The dialogs whose code comes when they open. */
function Fetched({ children }: { children: ReactNode }) {
  const sidebar = useSidebarStore();
  const hasOpened = useSidebar((state) => state.dialog !== null);
  const isAsked = useNavigationUIContext(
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
    <DialogsBoundary isAsked={hasOpened || isAsked} onFailure={closeAll}>
      <Suspense fallback={<Fetching />}>{children}</Suspense>
    </DialogsBoundary>
  );
}

/**
 * Whether the membership centre or the invitation may show. What the user presses opens at once; only what the address
 * asks for takes its turn.
 */
function useAskedFor(): boolean {
  const isAskedFor = useNavigationUIContext((state) => state.creditModalOpen || state.invitationModalOpen);
  const [was, setWas] = useState(false);
  const [isPressed, setPressed] = useState(false);
  if (was !== isAskedFor) {
    setWas(isAskedFor);
    // The address follows the press.
    setPressed(isAskedFor && readPageQuery('modal') === null);
  }
  return useAutoPopupSlot('url_deeplink', isAskedFor) || isPressed;
}

/** A dialog that was asked for and has yet to be fetched: nothing opens over it by itself. */
function Fetching() {
  useEffect(suspendAutoOpen, []);
  return null;
}

/** Dialogs that the user opens from the footer and its menu. */
function OpenedHere() {
  const sidebar = useSidebarStore();
  const dialog = useSidebar((state) => state.dialog);
  const openExternal = useOpenExternalUrl();
  // Once opened it stays, with what was written in it.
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
    // What was bought there is known to nobody here.
    void credit.getState().refreshBackgroundCheckQuota();
    void import('@/credit/membership-page').then((page) => page.awaitLatePayment(credit));
  };
  return url ? <UrlPreviewOverlay url={url} title="会员中心" isMobile={false} onClose={close} /> : null;
}

function Notice() {
  const notice = useNavigationContext((state) => state.notification);
  const setOpen = useNavigationUIContext((state) => state.setNotificationModalOpen);
  return notice ? <SystemNoticeDialog notice={notice} onClose={() => setOpen(false)} /> : null;
}

/** On the web the membership centre is a dialog, which the address may ask for. */
function Shop() {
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
