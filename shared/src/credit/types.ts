/** The membership part of a points account. */
export interface MemberAccount {
  /** The tier's number, see `member-type.ts`; after its end, the last one. */
  member_type: number;
  member_expired: boolean;
  member_expire_at?: string | null;
  /** The end of the discount for the first month, if there is one. */
  package_discount_expire_at?: string | null;
}

/** A membership that WeChat renews monthly. */
export interface WechatSubscription {
  id: number;
  /** The order number that the user sees. */
  contract_code: string;
  status: 'PENDING_SIGN' | 'SIGNED' | 'TERMINATED';
  /** The `MemberPackage` that is renewed. */
  member_package_id: number;
  signed_at?: string | null;
  next_deduct_at?: string | null;
  created_at: string;
}

/** The free background checks of an account. */
export interface BackgroundCheckQuota {
  free_remaining: number;
  free_total: number;
  expire_at: string | null;
  /** The price of each further check, in points. */
  point_price: number;
  next_expire_at: string | null;
  /** The user belongs to an organisation, whose members pay nothing for checks. */
  is_enterprise: boolean;
}

/** A notice about points that the user received. */
export interface NotifyMessage {
  id: number;
  type: string;
  created_at: string;
  [field: string]: unknown;
}

export type MemberType = 'free' | 'basic' | 'standard' | 'premium';
