import { agentToCreateRequest } from '@/agents/model/new-agent';
import { AGENT_COPY } from '@/agents/model/copy';
import { useAgentContext } from '@/agents/store';
import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import type { AudienceNewProps } from '../props';

/** Begins an audience with the agent's whole form. */
export function AudienceNew({ copyFrom }: AudienceNewProps) {
  const openForm = useAgentContext((state) => state.openCreateModal);
  return (
    <EmptyNotice text={AGENT_COPY.newTitle}>
      <Button
        tone="primary"
        onClick={() => void openForm(copyFrom && { ...agentToCreateRequest(copyFrom), name: '' })}
      >
        填写条件
      </Button>
    </EmptyNotice>
  );
}
