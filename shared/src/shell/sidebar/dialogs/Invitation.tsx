import { useEffect, useState } from 'react';
import { removeQueryParam, replaceAddress } from '@/routing/change-address';
import { subscribeRoute } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { readPageQuery } from '@/routing/web-path';
import { InvitationModal } from '../../slots';

const CODE = 'sId';

/** Inviting friends. A friend's code in the address is taken up by the same dialog, which need not show for that. */
export function Invitation({ mayShow }: { mayShow: boolean }) {
  const isOpen = useNavigationUIContext((state) => state.invitationModalOpen) && mayShow;
  const setOpen = useNavigationUIContext((state) => state.setInvitationModalOpen);
  const [isNeeded, setNeeded] = useState(() => readPageQuery(CODE) !== null);
  useEffect(() => subscribeRoute(() => setNeeded((was) => was || readPageQuery(CODE) !== null)), []);
  if (isOpen && !isNeeded) setNeeded(true);
  const close = () => {
    replaceAddress(removeQueryParam(window.location.href, CODE));
    setOpen(false);
  };
  return isNeeded ? <InvitationModal isOpen={isOpen} onClose={close} /> : null;
}
