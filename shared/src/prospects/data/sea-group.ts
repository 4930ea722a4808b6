/** A named bucket for prospects that no assistant works on. A company is in one at most. */
export interface ProspectSeaGroup {
  id: number;
  name: string;
  is_default?: boolean | null;
  sort_order?: number | null;
  member_count?: number | null;
}

/** What putting companies into a group has changed. */
export interface SeaGroupMembersResult {
  sea_group: ProspectSeaGroup;
  added: number;
  /** Those that came from another group. */
  moved: number;
  /** Those that were in it already. */
  skipped: number;
}
