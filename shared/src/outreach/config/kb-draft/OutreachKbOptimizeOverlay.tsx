import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachKbOptimizeOverlayProps } from './props';

export const OutreachKbOptimizeOverlay = (_: OutreachKbOptimizeOverlayProps) => (
  <PendingPart title="智能填写" />
);
