import type { ProspectCompany } from '../data/company';
import type { ProspectSeaGroup, SeaGroupMembersResult } from '../data/sea-group';

interface DialogProps {
  visible: boolean;
  onClose: () => void;
}
export type GroupSection = 'sea' | 'outreach';

/** An assistant, as the pool that companies join. */
export interface OutreachPoolEntry {
  id: number;
  name: string;
  user_id?: string | null;
  memberCount?: number;
}

export interface CompanyTagAssignmentModalProps extends DialogProps {
  company: ProspectCompany;
}
export interface BatchCompanyTagAddModalProps extends DialogProps {
  companyIds: readonly number[];
  onSuccess?: () => void;
}
export interface CompanyMoveToGroupModalProps extends DialogProps {
  company: ProspectCompany | null;
  /** Without one: groups and pools. */
  section?: GroupSection | undefined;
  /** What has changed of the company, for every list that holds it. */
  onMoved: (part: Pick<ProspectCompany, 'sea_groups'> | Pick<ProspectCompany, 'outreach_agent'>) => void;
}

/** What both halves of that dialog are given. */
export interface MoveProps extends Pick<CompanyMoveToGroupModalProps, 'onClose' | 'onMoved'> {
  company: ProspectCompany;
  /** Names what is under way; nothing else starts meanwhile. */
  running: string | null;
  /** Does nothing while something else runs. */
  run: (name: string, work: () => Promise<void>) => Promise<void>;
}

export type SeaGroupSuccess = (group: ProspectSeaGroup, result: SeaGroupMembersResult) => void;
/** Only the started ones have joined: others were held back or refused. */
export type OutreachPoolSuccess = (
  pool: OutreachPoolEntry,
  startedCount: number,
  startedCompanyIds: readonly number[],
) => void;

export interface BatchCompanyAddToGroupModalProps extends DialogProps {
  companyIds: readonly number[];
  section: GroupSection;
  onSeaGroupSuccess?: SeaGroupSuccess;
  onOutreachPoolSuccess?: OutreachPoolSuccess;
}

export interface CustomerTagManageModalProps extends DialogProps {
  /** A screen of its own, with the groups beside the tags. */
  isPage?: boolean;
}
export interface CustomerSeaGroupManageModalProps extends DialogProps {
  onGroupsChanged?: () => void;
  /** Begins with the name of a new group. */
  openAddOnVisible?: boolean;
}
