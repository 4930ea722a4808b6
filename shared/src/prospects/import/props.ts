import type { ProspectImportCommitResult } from '../data/import-job';

export interface ProspectImportModalProps {
  visible: boolean;
  onClose: () => void;
  onImported?: (result: ProspectImportCommitResult) => void;
}
