import { useEffect, useRef, useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { formatOpsApiError } from '@/core/errors';
import { isResponseLost } from '@/core/http/lost-response';
import { optionalData, useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { claimMemberGift, getMemberClaimStatus } from './api';

/** Other automatic dialogs wait at most this long for the service's response. */
const MAX_WAIT_MS = 5000;

interface Inputs {
  enabled: boolean;
  userId: string | null;
  /** Opens the page on which the gift can be used. */
  onNavigate: () => void;
}
const successText = (points: number | string = ''): string =>
  Number(points) === 0 ? '会员礼包已到账' : `会员礼包已到账：${points}小鱼干`;

/**
 * Loads whether the user has an unclaimed gift, and claims it once, by confirming or by closing the dialog.
 * `eligible` reserves its turn among the automatic dialogs.
 */
export function useMemberGiftClaimPrompt({ enabled, userId, onNavigate }: Inputs) {
  const auth = useAuthStore();
  const reading = useReading(enabled && userId ? ['member gift'] : null, getMemberClaimStatus, {
    discardOnClose: true,
  });
  const { isLoading } = reading;
  const data = optionalData(reading);
  const [hasTimedOut, setTimedOut] = useState(false);
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => setTimedOut(true), MAX_WAIT_MS);
    return () => {
      clearTimeout(timer);
      setTimedOut(false);
    };
  }, [isLoading]);
  /** The user who has confirmed or closed the offer. */
  const [closedBy, setClosedBy] = useState<string | null>(null);
  const claimedFor = useRef<string | null>(null);

  const claim = async () => {
    setClosedBy(userId);
    if (claimedFor.current === userId) return;
    claimedFor.current = userId;
    const response = await claimMemberGift();
    // Another user has signed in meanwhile.
    if (auth.getState().authData?.userId !== userId) return;
    if (response.error === undefined) {
      showGlobalToast(successText(response.data.points), 'success');
      emitCrossPlatformEvent('credit_done');
      return;
    }
    claimedFor.current = null;
    if (response.status === 401) return;
    // The error text may be in the `data` field, where the gift would be.
    const { data: reason } = (response.data ?? {}) as { data?: unknown };
    const text = formatOpsApiError(reason ?? response.data, '领取失败，请稍后重试');
    const retryAction = { label: '重试', onPress: () => void claim() };
    showGlobalToast(text, 'error', undefined, isResponseLost(response) ? retryAction : undefined);
  };
  const visible = data?.claimable === true && closedBy !== userId;
  return {
    visible,
    eligible: visible || (isLoading && !hasTimedOut),
    onDismiss: () => void claim(),
    onConfirm() {
      void claim();
      onNavigate();
    },
  };
}
