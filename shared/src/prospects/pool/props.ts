import type { ProspectCompany } from '../data/company';

export interface OutreachProspectJoinModalProps {
  agentId: number;
  companies: readonly ProspectCompany[];
  /** The companies are loading. */
  loading: boolean;
  /** Set if the companies could not be loaded. */
  onRetry?: (() => unknown) | undefined;
  hint?: string;
  onClose: () => void;
  onJoined?: (startedCompanyIds: readonly number[]) => void;
}
