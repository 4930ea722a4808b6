/*
 * Runs a loop between the open flags in the navigation store and the page's address. A route
 * change sets the flags from the address, and a changed flag is written back. The loop settles
 * because writing is skipped when the flag equals the last written value.
 */
import { useEffect, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { isPureWeb } from '@/platform/platform';
import { subscribeRoute } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { writeDialogToAddress } from './modal-in-address';

/** The address follows the dialog, also one that was opened before this code had come. */
function useWrittenToAddress(name: 'credit' | 'invitation', isOpen: boolean): void {
  // Starts as false, so a dialog that is closed at mount writes nothing and a link's `modal`
  // survives until it is read.
  const written = useRef(false);
  useEffect(() => {
    if (written.current === isOpen) return;
    written.current = isOpen;
    writeDialogToAddress(name, isOpen);
  }, [name, isOpen]);
}

/** Membership centre and invitation open when the address asks for them, and write themselves into it. */
export function useDialogsOfAddress(): void {
  const isReading = useAuthContext((state) => state.loading);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  // Needs both a phone number and a user id; until then the address leaves the invitation's flag
  // alone.
  const mayInvite = useNavigationContext(({ userInfo }) => Boolean(userInfo?.phone && userInfo.user_id));
  const creditOpen = useNavigationUIContext((state) => state.creditModalOpen);
  const invitationOpen = useNavigationUIContext((state) => state.invitationModalOpen);
  const setCreditOpen = useNavigationUIContext((state) => state.setCreditModalOpen);
  const setInvitationOpen = useNavigationUIContext((state) => state.setInvitationModalOpen);
  const asksForCredit = useNavigationUIContext((state) => state.getCreditModalShouldOpenFromWindow);
  const asksForInvitation = useNavigationUIContext((state) => state.getInvitationModalShouldOpenFromWindow);

  // Must stay before the effect that reads the address: a dialog already open at mount is written
  // first, or the reading would close it.
  useWrittenToAddress('credit', creditOpen);
  useWrittenToAddress('invitation', invitationOpen);
  useEffect(() => {
    const check = () => {
      // Also closes the dialog when the new address no longer asks for it.
      if (!isReading) setCreditOpen(isSignedIn && asksForCredit());
      if (mayInvite && isPureWeb()) setInvitationOpen(asksForInvitation());
    };
    check();
    return subscribeRoute(check);
  }, [isReading, isSignedIn, mayInvite, setCreditOpen, setInvitationOpen, asksForCredit, asksForInvitation]);
  useEffect(() => {
    // The invitation wins; the credit flag turns false and its name then leaves the address.
    if (creditOpen && invitationOpen) setCreditOpen(false);
  }, [creditOpen, invitationOpen, setCreditOpen]);
}
