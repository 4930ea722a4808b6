import type { OutreachKbDraft } from '../../model/config-draft';
import type { OutreachPromptSlots, StoredOutreachPromptSlots } from '../../model/form';

export type { OutreachKbDraft } from '../../model/config-draft';

/** The reviewed changes that the user applies. */
export interface KbApplyPayload {
  patch: StoredOutreachPromptSlots;
  /** Set only if the user has changed the name in the preview. */
  name?: string;
}

export interface OutreachKbPreviewModalProps {
  visible: boolean;
  data: OutreachKbDraft | null;
  currentSlots: OutreachPromptSlots;
  agentName: string;
  afterAgentName?: string;
  avatarUrl: string;
  truncated?: boolean;
  allowRetry?: boolean;
  retrying?: boolean;
  onApply: (payload: KbApplyPayload) => void;
  onClose: () => void;
  onRetry?: () => void;
}
export interface OutreachKbOptimizeOverlayProps {
  visible: boolean;
  onCancel: () => void;
}
export interface OutreachSmartFillBannerProps {
  onPress: () => void;
  loading?: boolean;
  variant?: 'create' | 'optimize';
}
