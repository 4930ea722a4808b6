/** The membership part of a points account. */
export interface PointsAccount {
  /** 0 and 6 premium, 3 unlimited, 5 standard, 4 basic, 1 free. */
  member_type: number;
  member_expired: boolean;
  member_expire_at?: string | null;
}

/** The free background checks of an account. */
export interface BackgroundCheckQuota {
  free_remaining: number;
  free_total: number;
  expire_at: string | null;
  /** What a further check costs. */
  point_price: number;
  next_expire_at: string | null;
  /** Never charged. */
  is_enterprise: boolean;
}

export interface CreditNotifyMessage {
  id: number;
  type: string;
  created_at: string;
  [field: string]: unknown;
}

export type MemberType = 'free' | 'basic' | 'standard' | 'premium';
