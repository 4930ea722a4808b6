/** What an import has brought into the prospects. */
export interface ProspectImportCommitResult {
  created: number;
  filled: number;
  skipped: number;
  /** Points. */
  charged?: number | null;
  remaining_count?: number | null;
  all_imported?: boolean | null;
}

export interface ProspectImportModalProps {
  visible: boolean;
  onClose: () => void;
  onImported?: (result: ProspectImportCommitResult) => void;
}
