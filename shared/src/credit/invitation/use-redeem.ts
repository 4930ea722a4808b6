import { useEffect, useRef, useState } from 'react';
import { isOutcomeUnknown } from '@/core/http/lost-response';
import { useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useStableFunctions } from '@/platform/stable';
import { removeQueryParam, replaceAddress } from '@/routing/change-address';
import { subscribeRoute } from '@/routing/navigation';
import { readPageQuery } from '@/routing/web-path';
import { useCreditStore } from '../store';
import { activateInvitationReward, getPersonalInvitationCode, type PersonalInvitationCode } from './api';

export const CODE_LENGTH = 6;
/** Extracts a code from a text. */
export const extractCode = (text: string): string =>
  text
    .normalize('NFKC')
    .replaceAll(/[^a-z0-9]/gi, '')
    .slice(0, CODE_LENGTH);

/** Removes the code from the address. It stays there until the service responds, so that the next start tries again. */
const removeCodeFromAddress = () => replaceAddress(removeQueryParam(window.location.href, 'sId'));

interface Redeeming {
  /** The user's own code. */
  ownCode: Reading<PersonalInvitationCode>;
  /** Whether the user can still redeem a friend's code. */
  canRedeem: boolean;
  text: string;
  setText: (text: string) => void;
  isBusy: boolean;
  redeem: () => void;
}

/** Redeems a friend's code, typed or from the link that the user has opened. */
export function useRedeem(): Redeeming {
  const ownCode = useReading(['credit', 'invitation-code'], getPersonalInvitationCode);
  const credit = useCreditStore();
  const hasPhone = useNavigationContext(({ userInfo }) => Boolean(userInfo?.phone));
  const [text, setText] = useState('');
  const [isBusy, setBusy] = useState(false);
  const canRedeem = ownCode.state === 'data' && !ownCode.data.is_bound_invitation_code;

  const redeem = async (code: string) => {
    if (!hasPhone || !canRedeem || isBusy || code.length !== CODE_LENGTH) return;
    setBusy(true);
    const response = await activateInvitationReward(code);
    if (!isOutcomeUnknown(response)) removeCodeFromAddress();
    if (response.error === undefined) {
      const { refreshCredit, refreshNotifyMessages } = credit.getState();
      ownCode.change((current) => ({ ...current, is_bound_invitation_code: true }));
      const [, isRefreshed] = await Promise.all([ownCode.retry(), refreshCredit()]);
      // Listeners of this event retry until the refresh succeeds.
      if (!isRefreshed) emitCrossPlatformEvent('credit_done');
      showGlobalToast('邀请码兑换成功', 'success');
      setText('');
      await refreshNotifyMessages();
    } else {
      showGlobalErrorNotice(response, { fallback: '邀请码兑换失败' });
      // Only the response may have been lost.
      void ownCode.retry();
      void credit.getState().refreshCredit();
    }
    setBusy(false);
  };

  const isProcessed = useRef(false);
  const { redeemFromAddress } = useStableFunctions({
    redeemFromAddress() {
      const code = readPageQuery('sId');
      if (isProcessed.current || !code || !hasPhone || ownCode.state !== 'data') return;
      isProcessed.current = true;
      setText(extractCode(code));
      if (code.length !== CODE_LENGTH) return;
      if (canRedeem) void redeem(code);
      else removeCodeFromAddress();
    },
  });
  // Runs once the user is known, and whenever the address changes.
  useEffect(redeemFromAddress, [redeemFromAddress, hasPhone, ownCode.state]);
  useEffect(() => subscribeRoute(redeemFromAddress), [redeemFromAddress]);
  return { ownCode, canRedeem, text, setText, isBusy, redeem: () => void redeem(text) };
}
