import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAvatarPickerModalProps } from './props';

export const OutreachAvatarPickerModal = (_: OutreachAvatarPickerModalProps) => <PendingPart title="头像" />;
