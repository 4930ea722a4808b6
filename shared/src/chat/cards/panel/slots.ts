import { defineSlot } from '@/platform/slots';

/** Slots of the panel; the owning domain fills them. */
interface AgentEditorProps {
  agentId: number;
  onClose(): void;
  /** Shown as a sheet, without the panel around it. */
  isSheet: boolean;
}
export const AgentEditor = defineSlot<AgentEditorProps>('agent editor', { size: 'fills' });
