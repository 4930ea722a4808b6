/*
 * Keeps two flags of the navigation store and the `modal` parameter equal. Effects run in the
 * order of their calls: flags are written to the address first, then the address is read, at mount
 * and after each route change. A flag set by reading comes back to the writing effect, which finds
 * the address already right.
 */
import { useEffect, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { isPureWeb } from '@/platform/platform';
import { subscribeRoute } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { writeDialogToAddress } from './write-dialog-to-address';

/** Writes the dialog's state to the address, also if it opened before this code was loaded. */
function useWriteToAddress(name: 'credit' | 'invitation', isOpen: boolean): void {
  // Holds the last state written, not the last one rendered. False at first, so mounting with a
  // closed dialog doesn't erase a link's request.
  const written = useRef(false);
  useEffect(() => {
    if (written.current === isOpen) return;
    written.current = isOpen;
    writeDialogToAddress(name, isOpen);
  }, [name, isOpen]);
}

/**
 * Syncs two dialogs with the page's address, in both directions: the membership centre (`credit`) and the invitation.
 */
export function useSyncDialogsWithAddress(): void {
  const isAuthLoading = useAuthContext((state) => state.loading);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  // Turns true once the user record has a phone number and an id, which runs the effect below
  // again and so picks up a waiting invitation link.
  const mayInvite = useNavigationContext(({ userInfo }) => Boolean(userInfo?.phone && userInfo.user_id));
  const creditOpen = useNavigationUIContext((state) => state.creditModalOpen);
  const invitationOpen = useNavigationUIContext((state) => state.invitationModalOpen);
  const setCreditOpen = useNavigationUIContext((state) => state.setCreditModalOpen);
  const setInvitationOpen = useNavigationUIContext((state) => state.setInvitationModalOpen);
  const isCreditRequested = useNavigationUIContext((state) => state.getCreditModalShouldOpenFromWindow);
  const isInvitationRequested = useNavigationUIContext(
    (state) => state.getInvitationModalShouldOpenFromWindow,
  );

  useWriteToAddress('credit', creditOpen);
  useWriteToAddress('invitation', invitationOpen);
  useEffect(() => {
    const check = () => {
      // While sign-in is still loading the credit flag stays as it is. Once that is known, a
      // signed-out user gets false whatever the address says.
      if (!isAuthLoading) setCreditOpen(isSignedIn && isCreditRequested());
      if (mayInvite && isPureWeb()) setInvitationOpen(isInvitationRequested());
    };
    // Route changes are reported only from now on, so the present address needs its own check.
    check();
    return subscribeRoute(check);
  }, [
    isAuthLoading,
    isSignedIn,
    mayInvite,
    setCreditOpen,
    setInvitationOpen,
    isCreditRequested,
    isInvitationRequested,
  ]);
  // Only one of them can be open.
  useEffect(() => {
    // Happens when an address or two presses ask for both: the invitation stays.
    if (creditOpen && invitationOpen) setCreditOpen(false);
  }, [creditOpen, invitationOpen, setCreditOpen]);
}
