import type { OutreachQuickStartJob } from '../../model/quick-start';

export interface OutreachQuickStartFlowProps {
  /** With `onBack`: there is a workbench to go back to. */
  canBack?: boolean;
  onBack?: () => void;
  /** The assistant stands; its id is null when the service did not tell it. */
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
  /** Else the chat opens. */
  onGoAcquire?: () => void;
}
