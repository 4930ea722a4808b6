import { useEffect, useRef, useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { formatOpsApiError } from '@/core/errors';
import { isResponseLost } from '@/core/http/lost-response';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { claimMemberGift, getMemberClaimStatus } from './api';

/** So long other things that open by themselves wait for the service's word. */
const PATIENCE_MS = 5000;

interface Inputs {
  enabled: boolean;
  userId: string | null;
  /** To where the gift is of use. */
  onNavigate: () => void;
}
const arrived = (points: number | string = ''): string =>
  Number(points) === 0 ? '会员礼包已到账' : `会员礼包已到账：${points}小鱼干`;

/**
 * Whether the service holds a gift for this user, and taking it: once, however the offer is left. `eligible` keeps its
 * place among what opens by itself.
 */
export function useMemberGiftClaimPrompt({ enabled, userId, onNavigate }: Inputs) {
  const auth = useAuthStore();
  const { data, isLoading } = useReading(enabled && userId ? ['member gift'] : null, getMemberClaimStatus, {
    discardOnClose: true,
  });
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (!isLoading) return;
    const patience = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => {
      clearTimeout(patience);
      setLate(false);
    };
  }, [isLoading]);
  /** Who has left the offer. */
  const [answeredBy, setAnsweredBy] = useState<string | null>(null);
  const claimedFor = useRef<string | null>(null);

  const claim = async () => {
    setAnsweredBy(userId);
    if (claimedFor.current === userId) return;
    claimedFor.current = userId;
    const answer = await claimMemberGift();
    // Whoever is here now got nothing.
    if (auth.getState().authData?.userId !== userId) return;
    if (answer.error === undefined) {
      showGlobalToast(arrived(answer.data.points), 'success');
      emitCrossPlatformEvent('credit_done');
      return;
    }
    claimedFor.current = null;
    if (answer.status === 401) return;
    // Why stands where the gift would be, or as in every other refusal.
    const { data: reason } = (answer.data ?? {}) as { data?: unknown };
    const text = formatOpsApiError(reason ?? answer.data, '领取失败，请稍后重试');
    const again = { label: '重试', onPress: () => void claim() };
    showGlobalToast(text, 'error', undefined, isResponseLost(answer) ? again : undefined);
  };
  const visible = data?.claimable === true && answeredBy !== userId;
  return {
    visible,
    eligible: visible || (isLoading && !isLate),
    onDismiss: () => void claim(),
    onConfirm() {
      void claim();
      onNavigate();
    },
  };
}
