/** Stored true once the user has sent the membership bubble away for good. */
export const MEMBERSHIP_PROMO_BUBBLE_HIDE_FOREVER = 'membershipPromoBubbleHideForever';
