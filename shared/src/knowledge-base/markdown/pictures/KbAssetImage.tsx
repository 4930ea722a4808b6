import { PendingPart } from '@/agents/pending/PendingPart';
import type { KbAssetImageProps } from '../props';

export const KbAssetImage = (_: KbAssetImageProps) => <PendingPart title="图片" />;
