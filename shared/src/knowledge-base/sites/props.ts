import type { KbSite, KbSiteProgress } from '../api/records';

/** A quote from a page which shows that a site belongs to the same company. */
export interface KbSiteEvidence {
  page: string;
  quote: string;
}
type KbAddSitePhase = 'input' | 'verifying' | 'confirm';

export interface KbAddSiteModalProps {
  visible: boolean;
  usedSites: number;
  maxSites: number;
  phase: KbAddSitePhase;
  evidence: readonly KbSiteEvidence[];
  error: string | null;
  onClose: () => void;
  onSubmit: (url: string) => void;
  onConfirm: () => void;
}
export interface KbSiteListProps {
  sites: readonly KbSite[];
  taskSites: readonly KbSiteProgress[] | null;
  selectedIds: readonly string[];
  onToggleSelect: (id: string) => void;
}
