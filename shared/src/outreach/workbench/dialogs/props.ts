import type { ApproveAllConfirmCopy } from '../../approval/approve-all';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { OutreachPoolMember } from '../../model/member';

/** The parent closes the dialog on confirm, before the action starts. */
interface ConfirmDialogProps {
  visible: boolean;
  busy?: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

export interface OutreachApproveAllConfirmModalProps extends ConfirmDialogProps {
  copy: ApproveAllConfirmCopy | null;
  resumeNotice?: boolean;
  singleStep?: boolean;
  /** Set if a plan or exit is confirmed as a whole; no mail is sent by that. */
  confirms?: 'plan' | 'end';
  sendImmediately?: boolean;
  /** Number of mails marked for immediate sending on the card. They are sent at once whatever is chosen here. */
  tickedCount?: number;
  /** Omitted if the option is not available. */
  onToggleSendImmediately?: () => void;
  confirmLabel?: string;
  secondaryLabel?: string;
  tip?: string;
  onSecondary?: () => void;
}
export interface OutreachSendStepNowConfirmModalProps extends ConfirmDialogProps {
  card: OutreachPlanCard | null;
  step: OutreachPlanStep | null;
}
export interface OutreachSendCardNowConfirmModalProps extends ConfirmDialogProps {
  card: OutreachPlanCard | null;
}
export interface OutreachBatchApproveConfirmModalProps extends ConfirmDialogProps {
  totalCount: number;
  pausedCount: number;
  /** Companies whose pending proposal ends the outreach. */
  takeoverCount?: number;
  returnCount?: number;
  sendImmediately: boolean;
  onToggleSendImmediately: () => void;
}
export interface OutreachBatchSendNowConfirmModalProps extends ConfirmDialogProps {
  companyCount: number;
  skippedCount: number;
  pausedCount: number;
  firstEmailCount: number;
  hasFollowUpEmails: boolean;
  resumePaused: boolean;
  onToggleResumePaused: () => void;
}
export interface BindMailboxPromptModalProps extends ConfirmDialogProps {
  agentName: string | null;
  /** False if the assistant belongs to a colleague, who has to connect the mailbox. */
  isOwn?: boolean;
}

/** The input is kept until the dialog closes. `onConfirm` resolves to false on failure, and the dialog stays open. */
interface LeavePoolDialogProps {
  members: readonly OutreachPoolMember[];
  isBatch: boolean;
  busy?: boolean;
  onClose: () => void;
}
/** Texts for the prospect overview, which uses this dialog too. */
export interface OutreachTakeoverDialogProps extends LeavePoolDialogProps {
  copy?: { confirm: string; busy: string; hint: string };
  onConfirm: (companyTagIds: number[]) => Promise<boolean>;
}
export interface OutreachReturnToSeaDialogProps extends LeavePoolDialogProps {
  onConfirm: (reason: string, companyTagIds: number[]) => Promise<boolean>;
}
