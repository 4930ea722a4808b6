import type { ProspectCompany } from '../data/company';

export interface OutreachProspectJoinModalProps {
  visible: boolean;
  agentId: number | null;
  companies: readonly ProspectCompany[];
  /** They are still on their way. */
  loading?: boolean;
  hint?: string;
  onClose: () => void;
  onJoined?: (startedCompanyIds: readonly number[]) => void;
}
