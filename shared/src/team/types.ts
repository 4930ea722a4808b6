export interface Organization {
  id: number;
  name: string;
  [field: string]: unknown;
}

/** A member's monthly points. */
export interface OrgMemberQuota {
  quota_enabled: boolean;
  quota_points: number | null;
  month_used_points?: number;
}

export interface OrgPointsAccount {
  account_id: number;
  /** The number of members, including invited ones. */
  seat_used?: number | null;
  seat_limit?: number | null;
}

export interface OrganizationUser {
  user_id: string;
  nickname?: string | null;
  username?: string | null;
  email?: string | null;
  phone?: string | null;
  user_role?: string | null;
  status: string;
  quota?: OrgMemberQuota | null;
  created_at?: string;
}

/** The dialog that asks an invited user to join. */
export interface OrgInvitationModalProps {
  visible: boolean;
  orgId: number;
  orgName: string;
  /** Refreshes the user record, which contains the answer. */
  onCompleted: () => Promise<unknown>;
}
