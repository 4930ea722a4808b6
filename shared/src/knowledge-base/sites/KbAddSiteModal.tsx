import { PendingPart } from '@/agents/pending/PendingPart';
import type { KbAddSiteModalProps } from './props';

export const KbAddSiteModal = (_: KbAddSiteModalProps) => <PendingPart title="添加来源站点" />;
