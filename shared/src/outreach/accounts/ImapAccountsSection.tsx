import { PendingPart } from '@/agents/pending/PendingPart';

export const ImapAccountsSection = () => <PendingPart title="托管邮箱" />;
