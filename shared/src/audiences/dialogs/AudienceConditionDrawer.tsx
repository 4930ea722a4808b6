import { useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { ConditionSheet, type ConditionSheetProps } from './ConditionSheet';
import { useBegunConditions } from './use-conditions';

export interface AudienceConditionDrawerProps extends Omit<ConditionSheetProps, 'agent'> {
  agent: AcquisitionAgent | null;
}

/**
 * What an audience looks for and when. Its form is built once for each opening, so that whatever becomes of the audience
 * meanwhile leaves alone what somebody is writing.
 */
export function AudienceConditionDrawer({ agent, ...props }: AudienceConditionDrawerProps) {
  const openFor = props.visible && agent ? agent.id : null;
  const [opening, setOpening] = useState<{ number: number; agentId: number | null }>({
    number: 0,
    agentId: null,
  });
  if (openFor !== opening.agentId)
    setOpening({ number: opening.number + (openFor === null ? 0 : 1), agentId: openFor });
  const { isLoaded } = useBegunConditions(agent?.id ?? '');
  return agent && opening.number && isLoaded ? (
    <ConditionSheet key={opening.number} agent={agent} {...props} />
  ) : null;
}
