export interface Situation {
  /** What the user holds: 1 basic, 2 standard, 3 premium, 4 unlimited; 0 nothing that was paid for. */
  tier: number;
  hasEnded: boolean;
  /** Phones renew in their own store. */
  enableRenewal: boolean;
  /** Whether less than what is held can be bought, to follow it. */
  allowDowngrade: boolean;
  queuedMonths: number;
  /** A running subscription of Apple's keeps everything else from following. */
  iosStatus?: string | undefined;
}

export type Offer =
  | { kind: 'state'; text: string }
  | { kind: 'renew' }
  | { kind: 'buy'; label: string; isBlocked: boolean };

const PREMIUM = 3;
const MOST_QUEUED_MONTHS = 24;

function following({ iosStatus, queuedMonths }: Situation): Offer {
  const block =
    iosStatus === 'ACTIVE' || iosStatus === 'GRACE_PERIOD'
      ? '请先取消 iOS 订阅'
      : queuedMonths >= MOST_QUEUED_MONTHS
        ? '已达 24 个月上限'
        : null;
  return { kind: 'buy', label: block ?? '立即购买', isBlocked: block !== null };
}

/** What the card of a tier (0 is the trial) offers this user, if anything. */
export function offerOf(card: number, situation: Situation, isCompact = false): Offer | null {
  const { tier, hasEnded, enableRenewal, allowDowngrade } = situation;
  if (card === tier && card > 0)
    return enableRenewal ? { kind: 'renew' } : { kind: 'state', text: '当前套餐' };
  if (card === 0) return tier > 0 ? null : { kind: 'state', text: hasEnded ? '体验已结束' : '当前套餐' };
  // Wide, nobody with an unlimited membership is sold the premium one.
  if (card > tier || (isCompact && card === PREMIUM))
    return { kind: 'buy', label: isCompact && card === 2 ? '立即体验' : '立即抢购', isBlocked: false };
  return allowDowngrade && card !== PREMIUM ? following(situation) : null;
}
