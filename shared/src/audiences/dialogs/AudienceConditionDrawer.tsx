import { useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { ConditionSheet, type ConditionSheetProps } from './ConditionSheet';
import { useConditionsDraft } from './use-conditions';

export interface AudienceConditionDrawerProps extends Omit<ConditionSheetProps, 'agent'> {
  agent: AcquisitionAgent | null;
}

/**
 * Edits the conditions and schedule of an audience. The form is created once per opening, so that a reload of the audience
 * does not overwrite the user's input.
 */
export function AudienceConditionDrawer({ agent, ...props }: AudienceConditionDrawerProps) {
  const openAgentId = props.visible && agent ? agent.id : null;
  const [opening, setOpening] = useState<{ count: number; agentId: number | null }>({
    count: 0,
    agentId: null,
  });
  if (openAgentId !== opening.agentId)
    setOpening({ count: opening.count + (openAgentId === null ? 0 : 1), agentId: openAgentId });
  const { isLoaded } = useConditionsDraft(agent?.id ?? '');
  return agent && opening.count && isLoaded ? (
    <ConditionSheet key={opening.count} agent={agent} {...props} />
  ) : null;
}
