import { PendingPart } from '../../pending/PendingPart';
import type { AgentSellerSectionProps } from '../props';

export const AgentSellerSection = (_: AgentSellerSectionProps) => <PendingPart title="公司信息" />;
