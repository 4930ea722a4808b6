import { PendingPart } from '@/agents/pending/PendingPart';
import type { KbSearchPageProps } from './props';

export const KbSearchPage = (_: KbSearchPageProps) => <PendingPart title="搜索" />;
