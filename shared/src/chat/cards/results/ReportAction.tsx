import type { ReportMessageAction } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { reportText } from './card-texts';

/** A report that an answer wrote, or is still writing. */
export const ReportAction = ({
  action,
  isBrokenOff,
  ...props
}: {
  action: ReportMessageAction;
  isBrokenOff: boolean;
  isOpen: boolean;
  onPress(): void;
}) => (
  <CardFrame
    {...props}
    kind="report"
    icon="customer/doc_type_3x.png"
    text={reportText(action, isBrokenOff)}
  />
);
