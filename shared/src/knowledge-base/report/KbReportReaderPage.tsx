import { PendingPart } from '@/agents/pending/PendingPart';

export default function KbReportReaderPage() {
  return <PendingPart title="报告预览" />;
}
