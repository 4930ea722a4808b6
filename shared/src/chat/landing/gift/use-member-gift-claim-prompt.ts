import { useEffect, useRef, useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { formatOpsApiError } from '@/core/errors';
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
  const [offer, setOffer] = useState<'unknown' | 'late' | 'open' | 'none'>('unknown');
  const asked = useRef<string | null>(null);
  const isClaimed = useRef(false);

  useEffect(() => {
    if (!enabled || !userId || asked.current === userId) return;
    asked.current = userId;
    isClaimed.current = false;
    let [isWanted, isAnswered] = [true, false];
    const patience = setTimeout(() => setOffer('late'), PATIENCE_MS);
    void getMemberClaimStatus().then(({ data, error }) => {
      if (!isWanted) return;
      isAnswered = true;
      clearTimeout(patience);
      setOffer(error === undefined && data.claimable === true ? 'open' : 'none');
    });
    return () => {
      isWanted = false;
      clearTimeout(patience);
      if (!isAnswered) asked.current = null;
    };
  }, [enabled, userId]);

  const claim = async () => {
    setOffer('none');
    if (isClaimed.current) return;
    isClaimed.current = true;
    const answer = await claimMemberGift();
    // Whoever is here now got nothing.
    if (auth.getState().authData?.userId !== userId) return;
    if (answer.error === undefined) {
      showGlobalToast(arrived(answer.data.points), 'success');
      emitCrossPlatformEvent('credit_done');
      return;
    }
    isClaimed.current = false;
    if (answer.status === 401) return;
    // Why stands where the gift would be, or as in every other refusal.
    const { data: reason } = (answer.data ?? {}) as { data?: unknown };
    showGlobalToast(formatOpsApiError(reason ?? answer.data, '领取失败，请稍后重试'), 'error');
  };
  const isVisible = enabled && userId !== null && offer === 'open';
  return {
    visible: isVisible,
    eligible: isVisible || (enabled && userId !== null && offer === 'unknown'),
    onDismiss: () => void claim(),
    onConfirm() {
      void claim();
      onNavigate();
    },
  };
}
