import type { ReactNode } from 'react';
import type { OutreachAssistant } from '../model/assistant';
import type { OutreachAssistantWorkState } from '../model/work-state';

export interface OutreachAgentCardMenuProps {
  agent: OutreachAssistant;
  /** By default navigates to the assistant's page. */
  onEdit?: (id: number) => void;
  showEdit?: boolean;
  extraMenuItems?: readonly {
    key: string;
    label: string;
    icon: ReactNode;
    disabled?: boolean;
    onPress: () => void;
  }[];
  iconSize?: number;
  /** Controls the menu from outside, for example to open it as a context menu. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}
export interface OutreachAssistantStatusPillProps {
  agent?: OutreachAssistant;
  /** Overrides the agent's own state. */
  state?: OutreachAssistantWorkState;
  labelOverride?: string;
  onPress?: () => void;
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
