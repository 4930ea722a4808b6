import { useState } from 'react';
import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import { ConditionSheet } from './ConditionSheet';

export interface AudienceConditionDrawerProps {
  visible: boolean;
  agent: AcquisitionAgent | null;
  /** The screen is storing the conditions. */
  saving?: boolean;
  onClose: () => void;
  /** Stores the conditions, and gives whether it did; a refusal is told by the screen. */
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>;
  /** Everything is stored: on to another run. */
  onSaveAndRun: (conditions: AgentPromptSlots) => void;
  /** On to a new audience that begins with these conditions. */
  onClone: () => void;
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
  return agent && opening.number ? <ConditionSheet key={opening.number} agent={agent} {...props} /> : null;
}
