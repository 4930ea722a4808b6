import { PendingPart } from '../pending/PendingPart';
import type { AgentEditorSidebarProps } from './props';

export const AgentEditorSidebar = (_: AgentEditorSidebarProps) => <PendingPart title="智能体设置" />;
