import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachSmartFillBannerProps } from './props';

export const OutreachSmartFillBanner = (_: OutreachSmartFillBannerProps) => <PendingPart title="智能填写" />;
