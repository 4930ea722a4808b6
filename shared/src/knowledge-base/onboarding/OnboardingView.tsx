import { PendingPart } from '@/agents/pending/PendingPart';
import type { OnboardingViewProps } from './props';

export const OnboardingView = (_: OnboardingViewProps) => <PendingPart title="建立企业档案" />;
