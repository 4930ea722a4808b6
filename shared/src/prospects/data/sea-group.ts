/** A user's group (公海) of companies. A company is in one at most; it can also be in an assistant's pool. */
export interface ProspectSeaGroup {
  id: number;
  name: string;
  is_default?: boolean | null;
  sort_order?: number | null;
  member_count?: number | null;
}

/** Counts after companies were added to a group. */
export interface SeaGroupMembersResult {
  sea_group: ProspectSeaGroup;
  added: number;
  /** Those of `added` that left another group. */
  moved: number;
  /** Companies that were already members. */
  skipped: number;
}
