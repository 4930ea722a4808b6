import type { ReactNode } from 'react';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import type { OutreachAccountOption } from '../../accounts/props';
import type { OutreachScheduleSettings, OutreachScheduleSlot, OutreachTargeting } from '../../model/form';
import type { ProspectScope } from './prospects/use-active-prospects';

/** Common props of the five form sections. Sections are controlled: they get values and report changes. */
export interface OutreachSectionProps {
  readOnly?: boolean;
  hasError?: boolean;
  /** The number before the title. */
  stepNumber?: number;
}

export interface OutreachFormSectionProps {
  /** The number before the title. */
  step: number;
  title: string;
  description?: string;
  hasError?: boolean;
  defaultExpanded?: boolean;
  children: ReactNode;
}

/** The state of the assistant's mailbox. Without the first two flags, the user can choose any. */
export interface MailboxProps {
  /** The saved mailbox can no longer be changed. */
  emailAccountLocked?: boolean;
  /** The saved mailbox has stopped working and can be replaced. Never set together with `emailAccountLocked`. */
  emailAccountRebindable?: boolean;
  /** Each new number highlights the mailbox. */
  emailHighlightNonce?: number;
}

export interface OutreachChannelsAccountsSectionProps extends OutreachSectionProps, MailboxProps {
  selectedChannels: readonly string[];
  linkedinOptions: readonly OutreachAccountOption[];
  emailOptions: readonly OutreachAccountOption[];
  linkedinAccountId: number | null;
  emailAccountId: number | null;
  linkedinAccountLocked?: boolean;
  onToggleChannel: (channel: string) => void;
  onChangeLinkedinAccount: (id: number | null) => void;
  onChangeEmailAccount: (id: number | null) => void;
  channelError?: boolean;
  linkedinError?: boolean;
  emailError?: boolean;
  hideAccountSelect?: boolean;
}

export interface OutreachExecutionSectionProps extends OutreachSectionProps {
  schedule: Pick<OutreachScheduleSlot, 'execution_mode' | 'workdays' | 'work_hours' | 'timezone'>;
  settings: OutreachScheduleSettings;
  onUpdateSchedule?: (change: Partial<OutreachScheduleSlot>) => void;
  onUpdateSettings: (settings: OutreachScheduleSettings) => void;
  workdayError?: boolean;
  workHoursError?: boolean;
  notificationEmailError?: boolean;
  notificationWecomError?: boolean;
  hideApprovalCards?: boolean;
  /** By default hidden with the approval cards. */
  hideWorkSchedule?: boolean;
}

export interface OutreachProspectListSectionProps extends OutreachSectionProps {
  seaGroups: readonly ProspectSeaGroup[];
  seaGroupsLoading: boolean;
  /** Set if the groups could not be loaded. */
  onRetrySeaGroups?: (() => unknown) | undefined;
  selectedSeaGroupIds: readonly number[];
  /** Null until counted. */
  prospectTotal: number | null;
  selectedSeaGroupTotal: number | null;
  /** The pressed group replaces the selected ones. */
  onToggleSeaGroup: (id: number) => void;
  onManageSeaGroups: () => void;
  onSeaGroupMembersChanged: () => Promise<void>;
  onGoAcquire?: () => void;
  onSelectAllProspects?: () => void;
  /** Each new number opens the dialog that adds companies to the selected group. */
  addProspectsSignal?: number;
  hideFlowPreview?: boolean;
  /** Without a group, the assistant writes to all companies. */
  allowAllProspects?: boolean;
  /** Number of companies selected individually elsewhere; they replace the groups until the user selects one here. */
  pickedCount?: number;
}

export interface OutreachTargetingSectionProps extends OutreachSectionProps {
  targeting: OutreachTargeting;
  poolCapacity: number | null;
  poolCapacityLimit?: number | null;
  poolTierLabel?: string;
  targetProfileDescription: string;
  seaGroupTotal: number | null;
  poolTotal: number | null;
  seaGroupName?: string;
  seaGroupId?: number | null;
  poolName?: string;
  poolAgentId?: number | null;
  onUpdateTargeting: (change: Partial<OutreachTargeting>) => void;
  onPoolCapacityChange: (capacity: number | null) => void;
  onUpdateProspect: (change: { target_profile_description: string }) => void;
  /** `poolCapacity` is missing or invalid. */
  maxConcurrentError?: boolean;
  profileError?: boolean;
  hideFlowPreview?: boolean;
  hideProfileInput?: boolean;
}

export interface OutreachProspectPreviewModalProps extends ProspectScope {
  title: string;
  onClose: () => void;
}
