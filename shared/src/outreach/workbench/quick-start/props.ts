import type { OutreachQuickStartJob } from '../../model/quick-start';

export interface OutreachQuickStartFlowProps {
  /** Shows a back button, together with `onBack`. */
  canBack?: boolean;
  onBack?: () => void;
  /** Called after the creation. The id is null if the service did not return one. */
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
  /** Opens the chat by default. */
  onGoAcquire?: () => void;
}
