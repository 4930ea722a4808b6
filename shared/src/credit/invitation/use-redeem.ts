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
/** What of a text can be a code. */
export const codeIn = (text: string): string =>
  text
    .normalize('NFKC')
    .replaceAll(/[^a-z0-9]/gi, '')
    .slice(0, CODE_LENGTH);

/** Until the service has answered, the link's code stays in the address: the next start tries again. */
const forgetLink = () => replaceAddress(removeQueryParam(window.location.href, 'sId'));

interface Redeeming {
  /** The user's own code. */
  own: Reading<PersonalInvitationCode>;
  /** A friend's code can still be redeemed. */
  isFree: boolean;
  text: string;
  setText: (text: string) => void;
  isBusy: boolean;
  redeem: () => void;
}

/** A friend's code: typed, or brought along by the link that the user has followed. */
export function useRedeem(): Redeeming {
  const own = useReading(['credit', 'invitation-code'], getPersonalInvitationCode);
  const credit = useCreditStore();
  const hasPhone = useNavigationContext(({ userInfo }) => Boolean(userInfo?.phone));
  const [text, setText] = useState('');
  const [isBusy, setBusy] = useState(false);
  const isFree = own.data !== undefined && !own.data.is_bound_invitation_code;

  const redeem = async (code: string) => {
    if (!hasPhone || !isFree || isBusy || code.length !== CODE_LENGTH) return;
    setBusy(true);
    const answer = await activateInvitationReward(code);
    if (!isOutcomeUnknown(answer)) forgetLink();
    if (answer.error === undefined) {
      const { refreshCredit, refreshNotifyMessages } = credit.getState();
      own.change((mine) => ({ ...mine, is_bound_invitation_code: true }));
      const [, isRead] = await Promise.all([own.retry(), refreshCredit()]);
      // Whoever hears this event reads on until it works.
      if (!isRead) emitCrossPlatformEvent('credit_done');
      showGlobalToast('邀请码兑换成功', 'success');
      setText('');
      await refreshNotifyMessages();
    } else {
      showGlobalErrorNotice(answer, { fallback: '邀请码兑换失败' });
      // Perhaps only the answer was lost.
      void own.retry();
      void credit.getState().refreshCredit();
    }
    setBusy(false);
  };

  const isTaken = useRef(false);
  const { take } = useStableFunctions({
    take() {
      const code = readPageQuery('sId');
      if (isTaken.current || !code || !hasPhone || !own.data) return;
      isTaken.current = true;
      setText(codeIn(code));
      if (code.length !== CODE_LENGTH) return;
      if (isFree) void redeem(code);
      else forgetLink();
    },
  });
  // As soon as it is known who the user is, and whenever the address changes.
  useEffect(take, [take, hasPhone, own.data]);
  useEffect(() => subscribeRoute(take), [take]);
  return { own, isFree, text, setText, isBusy, redeem: () => void redeem(text) };
}
