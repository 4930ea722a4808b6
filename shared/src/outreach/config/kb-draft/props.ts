import type { OutreachPromptSlots, StoredOutreachPromptSlots } from '../../model/form';

/** A configuration written from the knowledge base. */
export interface OutreachKbDraft {
  patch: StoredOutreachPromptSlots & { name?: string };
  truncated?: boolean;
}
/** What the user takes over of it. */
export interface KbApplyPayload {
  patch: StoredOutreachPromptSlots;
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
