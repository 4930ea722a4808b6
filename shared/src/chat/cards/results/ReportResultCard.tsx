import { FileText } from 'lucide-react';
import type { ReportMessageAction } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { reportText } from './card-texts';

/** A report that an answer wrote, or is still writing. */
export const ReportResultCard = ({
  action,
  ...props
}: {
  action: ReportMessageAction;
  isOpen: boolean;
  onPress(): void;
}) => <CardFrame {...props} kind="report" icon={FileText} text={reportText(action)} />;
