import { PendingPart } from '../../pending/PendingPart';
import type { AgentIcpSectionProps } from '../props';

export const AgentIcpSection = (_: AgentIcpSectionProps) => <PendingPart title="目标客户" />;
