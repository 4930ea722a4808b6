import type { KbOnboardingUpload, KbRebuildUpload, KbUploadHandle } from '../upload/types';

export interface KnowledgeBaseProductPageProps {
  /** For the dialog that adds files to the knowledge base. */
  supplementUpload?: KbUploadHandle;
  /** If absent, a rebuild accepts only a web address. */
  rebuildUpload?: KbRebuildUpload;
  uploadDisabled?: boolean;
  onboardingUpload?: KbOnboardingUpload;
  /** A new value reloads the overview, the storage and the sites after an upload. */
  refreshKey?: number;
  onOpenRoute?: (path: string) => void;
}
