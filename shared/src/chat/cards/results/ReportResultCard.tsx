import { FileText } from 'lucide-react';
import type { ReportMessageAction } from '../../types';
import { CardFrame } from './CardFrame';
import { reportText } from './card-texts';

/** A report that an answer wrote, or is still writing. */
export function ReportResultCard(props: { action: ReportMessageAction; isOpen: boolean; onPress(): void }) {
  const { title, status, isFinished, details } = reportText(props.action);
  return (
    <CardFrame
      kind="report"
      icon={FileText}
      title={title}
      status={{ text: status, isFinished }}
      details={details}
      isOpen={props.isOpen}
      onPress={props.onPress}
    />
  );
}
