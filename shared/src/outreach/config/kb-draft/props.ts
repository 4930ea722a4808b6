import type { DeepPartial } from '@/platform/deep-patch';
import type { OutreachKbDraft } from '../../model/config-draft';
import type { OutreachForm, OutreachPromptSlots } from '../../model/form';

/** The reviewed changes to the form. */
export interface KbApplyPayload {
  /** Set only if the user has renamed the assistant; a draft cannot. */
  name?: string | undefined;
  patch: DeepPartial<OutreachPromptSlots>;
}
export interface OutreachKbPreviewModalProps {
  draft: OutreachKbDraft;
  form: OutreachForm;
  onApply: (changes: KbApplyPayload) => void;
  onClose: () => void;
  allowRetry?: boolean;
  /** A new draft is being generated. */
  retrying?: boolean;
  onRetry: () => void;
}
export interface OutreachKbOptimizeOverlayProps {
  onCancel: () => void;
}
