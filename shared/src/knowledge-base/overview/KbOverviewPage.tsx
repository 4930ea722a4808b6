import { PendingPart } from '@/agents/pending/PendingPart';
import type { KbOverviewPageProps } from './props';

export const KbOverviewPage = (_: KbOverviewPageProps) => <PendingPart title="概览" />;
