import type { ProspectCompany } from '../data/company';
import type { ProspectSeaGroup, SeaGroupMembersResult } from '../data/sea-group';

interface DialogProps {
  onClose: () => void;
}
/** A group (公海), or an assistant's pool. */
export type GroupKind = 'sea' | 'pool';

/** The pool of an outreach assistant. */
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
  company: ProspectCompany;
  kind: GroupKind | 'both';
  /** Called with the changed fields, to update every list that contains the company. */
  onMoved: (part: Pick<ProspectCompany, 'sea_groups'> | Pick<ProspectCompany, 'outreach_agent'>) => void;
}

/** Props of both sections of that dialog. */
export interface MoveProps extends Pick<CompanyMoveToGroupModalProps, 'onClose' | 'onMoved'> {
  company: ProspectCompany;
  /** Name of the running action; no other can start meanwhile. */
  running: string | null;
  /** Ignored while another action is running. */
  run: (name: string, work: () => Promise<void>) => Promise<void>;
}

export type SeaGroupSuccess = (group: ProspectSeaGroup, result: SeaGroupMembersResult) => void;
/** Only started companies are members; others were blocked or refused. */
export type OutreachPoolSuccess = (
  pool: OutreachPoolEntry,
  startedCount: number,
  startedCompanyIds: readonly number[],
) => void;

export interface BatchCompanyAddToGroupModalProps extends DialogProps {
  companyIds: readonly number[];
  kind: GroupKind;
  onSeaGroupSuccess?: SeaGroupSuccess;
  onOutreachPoolSuccess?: OutreachPoolSuccess;
}

export interface CustomerSeaGroupManageModalProps extends DialogProps {
  onGroupsChanged?: () => void;
  /** Also opens the dialog for a new group. */
  openAddOnVisible?: boolean;
}
