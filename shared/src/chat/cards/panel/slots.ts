import { defineSlot } from '@/platform/slots';

/** What stands in the panel. The domain that owns it brings its own with `fill`. */
interface AgentEditorProps {
  agentId: number;
  onClose(): void;
  /** Without a panel around it. */
  isSheet: boolean;
}
export const AgentEditor = defineSlot<AgentEditorProps>('agent editor', undefined, 'fills');
