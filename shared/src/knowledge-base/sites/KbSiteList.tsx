import { PendingPart } from '@/agents/pending/PendingPart';
import type { KbSiteListProps } from './props';

export const KbSiteList = (_: KbSiteListProps) => <PendingPart title="来源站点" />;
