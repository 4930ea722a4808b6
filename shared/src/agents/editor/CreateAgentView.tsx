import { PendingPart } from '../pending/PendingPart';
import type { CreateAgentViewProps } from './props';

export const CreateAgentView = (_: CreateAgentViewProps) => <PendingPart title="智能体设置" />;
