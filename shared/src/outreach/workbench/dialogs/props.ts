import type { ApproveAllConfirmCopy } from '../../approval/approve-all';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { OutreachPoolMember } from '../../model/member';

/** Whoever opens a dialog closes it: first on "confirm", then the work begins. */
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
  /** A plan or an end is confirmed as a whole: no mail goes out with it. */
  confirms?: 'plan' | 'end';
  sendImmediately?: boolean;
  /** So many mails go out at once whatever is chosen here: the user has ticked that on the card. */
  tickedCount?: number;
  /** Without it there is no such option. */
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
  /** With them a proposal is approved that ends their outreach. */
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
  /** Else only a colleague can bind one. */
  isOwn?: boolean;
}

/** Both forms keep what was filled in until they are closed. `onConfirm` gives false when it failed: they stay open. */
interface LeavePoolDialogProps {
  members: readonly OutreachPoolMember[];
  isBatch: boolean;
  busy?: boolean;
  onClose: () => void;
}
/** The prospect overview opens it with its own texts. */
export interface OutreachTakeoverDialogProps extends LeavePoolDialogProps {
  copy?: { confirm: string; busy: string; hint: string };
  onConfirm: (companyTagIds: number[]) => Promise<boolean>;
}
export interface OutreachReturnToSeaDialogProps extends LeavePoolDialogProps {
  onConfirm: (reason: string, companyTagIds: number[]) => Promise<boolean>;
}
