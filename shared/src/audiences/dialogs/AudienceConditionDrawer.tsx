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
  const openFor = props.visible && agent ? agent.id : null;
  const [opening, setOpening] = useState<{ number: number; agentId: number | null }>({
    number: 0,
    agentId: null,
  });
  if (openFor !== opening.agentId)
    setOpening({ number: opening.number + (openFor === null ? 0 : 1), agentId: openFor });
  const { isLoaded } = useConditionsDraft(agent?.id ?? '');
  return agent && opening.number && isLoaded ? (
    <ConditionSheet key={opening.number} agent={agent} {...props} />
  ) : null;
}
