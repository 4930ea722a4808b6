import { createStore } from 'zustand';
import { AuthProvider } from '@/core/auth';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { OutreachAssistant } from '../model/assistant';
import { OutreachProvider, type OutreachState } from '../store';
import { OutreachAgentStatusControl } from './OutreachAgentStatusControl';
import { OutreachAssistantStatusPill } from './OutreachAssistantStatusPill';
import { OutreachNav } from './OutreachNav';

const assistant = (id: number, name: string, more: Partial<OutreachAssistant> = {}): OutreachAssistant => ({
  id,
  name,
  prompt_slots: { schedule: { work_hours: '00:00-00:00', workdays: [0, 1, 2, 3, 4, 5, 6] } },
  ...more,
});
const AGENTS = [
  assistant(1, 'Luna'),
  assistant(2, '负责北美户外照明渠道与经销商长期跟进的助手', { has_pending_approval: true }),
  assistant(3, 'An assistant with a very long name for wholesalers', { prompt_slots: {} }),
  assistant(4, '', { has_pending_approval: true }),
];

function show(state: Partial<OutreachState>) {
  const store = createStore(
    () => ({ agents: AGENTS, agentsLoaded: true, agentsFailure: null, ...state }) as unknown as OutreachState,
  );
  return (
    <AuthProvider>
      <OutreachProvider store={store}>
        <div style={{ width: 256, padding: 12, background: 'var(--c-bg-2)' }}>
          <OutreachNav />
        </div>
      </OutreachProvider>
    </AuthProvider>
  );
}
const column = { display: 'grid', gap: 12, justifyItems: 'start' };
const refuse = () => Promise.resolve(false);

export default {
  title: '触达助手列表',
  states: {
    助手: show({}),
    加载中: show({ isLoadingAgents: true }),
    没有助手: show({ agents: [] }),
    没有更新: show({ agentsFailure: { error: '断了', status: 500 } }),
    没有读到: show({ agents: [], agentsLoaded: false, agentsFailure: { error: '断了', status: 500 } }),
    状态: (
      <div style={column}>
        <OutreachAssistantStatusPill state="working" />
        <OutreachAssistantStatusPill state="resting" />
        <OutreachAssistantStatusPill state="paused" onPress={() => undefined} />
        <OutreachAssistantStatusPill
          state="paused"
          labelOverride="处理中..."
          onPress={() => undefined}
          disabled
        />
        <OutreachAgentStatusControl agentId={1} enabled onToggle={refuse} />
        <OutreachAgentStatusControl agentId={1} enabled={false} onToggle={refuse} />
        <OutreachAgentStatusControl agentId={1} enabled={false} canEdit={false} onToggle={refuse} />
      </div>
    ),
  },
} satisfies GalleryEntry;
