import { AgentEditor } from '@/chat/cards/panel/slots';
import { lazyPart } from '@/platform/lazy-part';
import { AgentNav } from '@/shell/slots';

AgentNav.fill(lazyPart(async () => (await import('./navigation/AgentNav')).AgentNav));
AgentEditor.fill(lazyPart(async () => (await import('./editor/ChatAgentEditor')).ChatAgentEditor));
