import type { ProspectImportCommitResult } from '../data/import-job';

export interface ProspectImportModalProps {
  onClose: () => void;
  onImported: (result: ProspectImportCommitResult) => void;
}
