import type { DeepPartial } from '@/platform/deep-patch';
import type { OutreachKbDraft } from '../../model/config-draft';
import type { OutreachForm, OutreachPromptSlots } from '../../model/form';

/** The reviewed changes to the form. */
export interface ReviewedDraft {
  /** Set only if the user has renamed the assistant; a draft cannot. */
  name?: string | undefined;
  prompt_slots: DeepPartial<OutreachPromptSlots>;
}
export interface OutreachKbPreviewModalProps {
  draft: OutreachKbDraft;
  form: OutreachForm;
  onApply: (changes: ReviewedDraft) => void;
  onClose: () => void;
  onRetry: () => void;
}
export interface OutreachKbOptimizeOverlayProps {
  onCancel: () => void;
}
