import type { ReactNode } from 'react';
import type { OutreachAssistant } from '../model/assistant';
import type { OutreachAssistantWorkState } from '../model/work-state';

export interface OutreachAgentCardMenuProps {
  agent: OutreachAssistant;
  /** In place of going to the assistant's page. */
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
  /** For an owner that opens the menu itself too, as on the right mouse button. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}
export interface OutreachAssistantStatusPillProps {
  agent?: OutreachAssistant;
  /** Comes before the agent's own. */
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
