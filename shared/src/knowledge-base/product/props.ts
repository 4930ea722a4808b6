import type { KbOnboardingUpload, KbRebuildUpload, KbUploadHandle } from '../upload/types';

export interface KnowledgeBaseProductPageProps {
  supplementUpload?: KbUploadHandle;
  /** Without it a rebuild only takes a web address. */
  rebuildUpload?: KbRebuildUpload;
  uploadDisabled?: boolean;
  onboardingUpload?: KbOnboardingUpload;
  /** Another number: something was uploaded or edited. */
  refreshKey?: number;
  onOpenRoute?: (path: string) => void;
}
