import type { ReactNode } from 'react';
import type { OutreachAssistant } from '../model/assistant';
import type { OutreachAssistantWorkState } from '../model/work-state';

export interface OutreachAgentCardMenuProps {
  agent: OutreachAssistant;
  /** By default navigates to the assistant's page. */
  onEdit?: (id: number) => void;
  /** False if the settings have their own button. */
  showEdit?: boolean;
  extraMenuItems?: readonly {
    key: string;
    label: string;
    icon: ReactNode;
    disabled?: boolean;
    onPress: () => void;
  }[];
  /** Controls the menu from outside, for example to open it as a context menu. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}
export interface OutreachAssistantStatusPillProps {
  state: OutreachAssistantWorkState;
  /** Replaces the state's name. */
  labelOverride?: string | undefined;
  onPress?: (() => void) | undefined;
  disabled?: boolean;
  accessibilityLabel?: string;
}
export interface OutreachAgentStatusControlProps {
  agentId: number | null;
  enabled: boolean;
  canEdit?: boolean;
  disabled?: boolean;
  resumeBlockedMessage?: string | null;
  onToggle: (id: number, enabled: boolean) => Promise<boolean>;
}
