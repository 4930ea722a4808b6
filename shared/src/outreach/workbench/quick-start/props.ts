import type { OutreachQuickStartJob } from '../../model/quick-start';

export interface OutreachQuickStartFlowProps {
  /** Without it there is no back button. */
  onBack?: (() => void) | undefined;
  /** Opens the new assistant, unless the user has left the screen. The id is null if the service did not return one. */
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
}
