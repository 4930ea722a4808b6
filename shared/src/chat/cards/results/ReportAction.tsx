import type { ReportMessageAction } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { reportText } from './card-texts';

/** Card of a report, finished or still being written. */
export const ReportAction = ({
  action,
  isInterrupted,
  ...props
}: {
  action: ReportMessageAction;
  isInterrupted: boolean;
  isOpen: boolean;
  onPress(): void;
}) => (
  <CardFrame
    {...props}
    kind="report"
    icon="customer/doc_type_3x.png"
    text={reportText(action, isInterrupted)}
  />
);
