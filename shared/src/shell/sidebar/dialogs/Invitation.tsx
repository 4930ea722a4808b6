/*
 * Mounts the invitation modal on first need, either an open request or a code in the address, and
 * keeps it mounted from then on.
 */
import { useEffect, useState } from 'react';
import { removeQueryParam, replaceAddress } from '@/routing/change-address';
import { subscribeRoute } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { readPageQuery } from '@/routing/web-path';
import { InvitationModal } from '../../slots';

const CODE = 'sId';

/** The dialog for inviting friends. It also redeems a friend's code from the address, without being visible. */
export function Invitation({ mayShow }: { mayShow: boolean }) {
  const isOpen = useNavigationUIContext((state) => state.invitationModalOpen) && mayShow;
  const setOpen = useNavigationUIContext((state) => state.setInvitationModalOpen);
  // Read during the first render, so a code that is already in the address counts before any route
  // change.
  const [isMounted, setMounted] = useState(() => readPageQuery(CODE) !== null);
  useEffect(
    () => subscribeRoute(() => setMounted((wasMounted) => wasMounted || readPageQuery(CODE) !== null)),
    [],
  );
  // Setting state while rendering makes React render again at once, so the modal mounts without
  // waiting for an effect.
  if (isOpen && !isMounted) setMounted(true);
  const close = () => {
    // Takes the code out of the address, or a later mount would find it again.
    replaceAddress(removeQueryParam(window.location.href, CODE));
    setOpen(false);
  };
  return isMounted ? <InvitationModal isOpen={isOpen} onClose={close} /> : null;
}
