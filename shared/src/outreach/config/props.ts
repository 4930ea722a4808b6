import type { ReactNode } from 'react';
import type { PickImage, WriteStored } from '@/design/mail-html';
import type { OutreachAccountOption } from '../accounts/props';
import type { OutreachExecutionMode } from '../model/form';
import type { OutreachSectionKey } from '../model/form-fields';
import type { MailboxProps } from './sections/props';

export interface OutreachConfigSidebarProps {
  open: boolean;
  agentId: number | null;
  focusField?: 'email_account' | null;
  /** Change it to highlight the field again. */
  focusNonce?: number;
  onClose: () => void;
  onSaved?: (id: number) => void;
  onOpenAssistant?: (id: number) => void;
  onGoAcquire?: () => void;
  containerWidth: number;
  /** Above the page instead of beside it. */
  overlay?: boolean;
  overlayInset?: number;
}

export interface OutreachTaskConfigFormProps {
  onSectionLayout?: (section: OutreachSectionKey, offset: number) => void;
  onProspectCountsChange?: (counts: {
    prospectTotal: number | null;
    selectedSeaGroupTotal: number | null;
  }) => void;
  /** Each new number opens the dialog that adds companies to the selected group. */
  addProspectsSignal?: number;
  onGoAcquire?: () => void;
  /** Fills the form from the knowledge base. */
  onOptimize?: () => void;
  optimizeLoading?: boolean;
  /** Each new number asks for feedback on the settings drafted from the knowledge base. */
  kbFeedbackSignal?: number;
  /** Forces the short or the full layout; by default the user's features decide. */
  formV2?: boolean;
  /** Each new number highlights the mailbox. */
  emailHighlightNonce?: number;
}

export interface OutreachCoreFieldsV2Props extends MailboxProps {
  name: string;
  avatarUrl: string | null;
  emailAccountId?: number | null;
  /** The user's choice, if the form no longer has it because it was disconnected. */
  lostEmailAccountId?: number | null | undefined;
  /** Undefined until loaded. */
  emailOptions: readonly OutreachAccountOption[] | undefined;
  onOpenEmailAccounts: () => void;
  targetProfileDescription: string;
  signature: string;
  companyName?: string;
  executionMode: OutreachExecutionMode;
  workdays: readonly number[];
  workHours: string;
  timezone: string;
  agentId?: number | null;
  seaGroupIds?: readonly number[];
  onPickSignatureImage: PickImage;
  readOnly?: boolean;
  nameError?: boolean;
  emailError?: boolean;
  profileError?: boolean;
  signatureError?: boolean;
  workdayError?: boolean;
  workHoursError?: boolean;
  compactHeader?: boolean;
  variant?: 'default' | 'quickStartSplit';
  onChangeName: (name: string) => void;
  onChangeAvatar: (id: string) => void;
  onChangeEmailAccount: (id: number | null) => void;
  onChangeTargetProfile: (text: string) => void;
  onChangeSignature: WriteStored;
  onChangeExecutionMode: (mode: OutreachExecutionMode) => void;
  onChangeWorkHours: (hours: string) => void;
  onChangeWorkdays?: (days: number[]) => void;
  onChangeTimezone?: (zone: string) => void;
}

export interface OutreachMoreConfigAccordionProps {
  expanded: boolean;
  onToggle: () => void;
  hasError?: boolean;
  readOnly?: boolean;
  onRestoreDefaults?: () => void;
  children?: ReactNode;
}
