import { PendingPart } from '../../pending/PendingPart';
import type { AgentPrioritySectionProps } from '../props';

export const AgentPrioritySection = (_: AgentPrioritySectionProps) => <PendingPart title="跟进优先级" />;
