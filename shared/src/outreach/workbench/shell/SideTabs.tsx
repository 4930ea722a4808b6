import { Building2 } from 'lucide-react';
import { AgentAvatar } from '@/design/icons-product';
import { resolveOutreachAvatarId } from '../../model/assistant-avatar';
import { useOutreachContext } from '../../store';
import { OutreachProspectOverview, OutreachProspectSidebar } from '../../shared-parts';
import { OutreachAgentChatContent } from '../chat/OutreachAgentChatContent';
import type { SideTab } from './side-tab';
import type { SidePanels } from './use-panels';

interface SideTabsProps {
  panels: SidePanels;
  containerWidth: number;
  inset: number;
  onOpenEmailRecords: (companyId: number, recordId: number | null, agentId: number) => void;
}

/** Renders the tabs of the side panel. */
export function SideTabs({ panels, containerWidth, inset, onOpenEmailRecords }: SideTabsProps) {
  const agents = useOutreachContext((state) => state.agents);
  const iconOf = (tab: SideTab) => {
    const agent = agents.find(({ id }) => id === tab.agentId);
    if (tab.kind === 'prospect' || !agent) return <Building2 size={15} aria-hidden />;
    return <AgentAvatar avatarUrl={resolveOutreachAvatarId(agent)} size={15} borderRadius={4} />;
  };
  const renderContent = (tab: SideTab) =>
    tab.kind === 'chat' ? (
      <OutreachAgentChatContent agentId={tab.agentId} mode={tab.mode} />
    ) : (
      <OutreachProspectOverview
        // Remounts for a new preset or tab, because the `initial…` props only apply when mounting.
        key={tab.preset?.key ?? tab.tab}
        agentId={tab.agentId || null}
        member={tab.member}
        initialTab={tab.tab}
        initialRevisionPreset={tab.preset}
        onOpenEmailRecords={(companyId, recordId) => onOpenEmailRecords(companyId, recordId, tab.agentId)}
      />
    );
  return (
    <OutreachProspectSidebar
      open={panels.open === 'side'}
      onClose={panels.close}
      tabs={panels.tabs.map((tab) => ({
        key: tab.key,
        label: tab.label,
        icon: iconOf(tab),
        content: renderContent(tab),
      }))}
      activeTabKey={panels.activeKey}
      onActiveKeyChange={panels.activate}
      onTabsChange={(tabs) => panels.retainTabs(tabs.map(({ key }) => key))}
      containerWidth={containerWidth}
      overlay
      overlayInset={inset}
    />
  );
}
