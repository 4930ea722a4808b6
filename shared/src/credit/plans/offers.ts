interface MembershipState {
  /** The current tier: 1 basic, 2 standard, 3 premium, 4 unlimited, 0 no paid membership. */
  tier: number;
  hasEnded: boolean;
  /** False on iPhones, which renew in the App Store. */
  enableRenewal: boolean;
  /** Whether a lower tier can be bought to follow the current one. */
  allowDowngrade: boolean;
  queuedMonths: number;
  /** While an App Store subscription is active, no lower tier can be bought. */
  iosStatus?: string | undefined;
}

export type Offer =
  | { kind: 'state'; text: string }
  | { kind: 'renew' }
  | { kind: 'buy'; label: string; isBlocked: boolean };

const PREMIUM = 3;
const MAX_QUEUED_MONTHS = 24;

function getFollowingOffer({ iosStatus, queuedMonths }: MembershipState): Offer {
  const blockedText =
    iosStatus === 'ACTIVE' || iosStatus === 'GRACE_PERIOD'
      ? '请先取消 iOS 订阅'
      : queuedMonths >= MAX_QUEUED_MONTHS
        ? '已达 24 个月上限'
        : null;
  return { kind: 'buy', label: blockedText ?? '立即购买', isBlocked: blockedText !== null };
}

/** The offer on the card of a tier (0 is the trial) for this user; null if there is none. */
export function offerOf(cardTier: number, membership: MembershipState, isCompact = false): Offer | null {
  const { tier, hasEnded, enableRenewal, allowDowngrade } = membership;
  if (cardTier === tier && cardTier > 0)
    return enableRenewal ? { kind: 'renew' } : { kind: 'state', text: '当前套餐' };
  if (cardTier === 0) return tier > 0 ? null : { kind: 'state', text: hasEnded ? '体验已结束' : '当前套餐' };
  // On wide pages users with an unlimited membership are not offered the premium one.
  if (cardTier > tier || (isCompact && cardTier === PREMIUM))
    return { kind: 'buy', label: isCompact && cardTier === 2 ? '立即体验' : '立即抢购', isBlocked: false };
  return allowDowngrade && cardTier !== PREMIUM ? getFollowingOffer(membership) : null;
}
