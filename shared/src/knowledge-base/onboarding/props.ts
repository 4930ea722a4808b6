import type { KbOnboardingUpload } from '../upload/types';

export type KbOnboardingSource = 'website' | 'uploads';

export interface OnboardingViewProps {
  busy: boolean;
  /** Why the last attempt was refused. */
  error: string | null;
  onSubmit: (urls: string[]) => void;
  uploadPanel?: KbOnboardingUpload | null;
  onUploadUnavailable?: () => void;
  onOpenRoute?: (path: string) => void;
  /** The storage space is used up. */
  writesDisabled?: boolean;
  initialSource?: KbOnboardingSource;
  guestPreview?: boolean;
  buildGiftPromo?: boolean;
  onPressBuildGiftPromo?: () => void;
  onGuestStart?: () => void;
}
