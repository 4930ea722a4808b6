/** The storage key that is true once the user has hidden the membership offer permanently. */
export const MEMBERSHIP_PROMO_BUBBLE_HIDE_FOREVER = 'membershipPromoBubbleHideForever';
