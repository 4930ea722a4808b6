import { PendingPart } from '../../pending/PendingPart';
import type { AgentContactSectionProps } from '../props';

export const AgentContactPolicySection = (_: AgentContactSectionProps) => <PendingPart title="关键联系人" />;
