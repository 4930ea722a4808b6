import { PendingPart } from '../../pending/PendingPart';
import type { AgentContactSectionProps } from '../props';

export const AgentEmailStyleSection = (_: AgentContactSectionProps) => <PendingPart title="开发信" />;
