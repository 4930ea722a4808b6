import { CircleHelp, Plus } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { ActionMenu } from '@/design/controls/menu';
import { Tooltip } from '@/design/controls/tooltip';
import { AgentAvatar } from '@/design/icons-product';
import { useCurrentMinute } from '@/platform/time';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { resolveOutreachAvatarId } from '../../model/assistant-avatar';
import { outreachHelpAddress } from '../../help-address';
import type { OutreachAssistant } from '../../model/assistant';
import { resolveOutreachAssistantWorkState } from '../../model/work-state';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import { AiGlowButton } from '../../parts/AiGlowButton';
import { OutreachAssistantStatusPill } from '../../shared-parts';
import type { OutreachWorkbenchTab } from '../../workbench-url';
import { OutreachWorkbenchTabHeader } from '../banners/OutreachWorkbenchTabHeader';
import styles from './shell.module.css';

interface TopBarProps {
  /** Width of the workbench's card, in px. */
  width: number;
  /** In a short or narrow window the help button has no label. */
  isTight: boolean;
  /** Not empty. */
  agents: readonly OutreachAssistant[];
  selectedAgentId: number | null;
  tab: OutreachWorkbenchTab;
  onTabChange: (tab: OutreachWorkbenchTab) => void;
  /** Each assistant's number of companies awaiting approval. */
  summaryAgents: readonly OutreachWorkbenchAgent[];
  unreadReplyCount: number;
  onOpenChat: (agent: OutreachAssistant) => void;
  /** The button back to the top of the page. */
  backToTop: ReactNode;
}

/** In a narrower card the last tab would be behind the buttons, so the tabs get a second line. */
const ONE_LINE_FROM = 740;
const hasTwoLines = (width: number): boolean => width < ONE_LINE_FROM;

export function TopBar(props: TopBarProps) {
  const { width, isTight, tab, onTabChange, summaryAgents, unreadReplyCount, backToTop } = props;
  const openExternalUrl = useOpenExternalUrl();
  const help = { Icon: CircleHelp, onClick: () => openExternalUrl(outreachHelpAddress()) };
  return (
    <header className={styles.top} data-stacked={hasTwoLines(width) || undefined}>
      <div>
        <h1>智能触达</h1>
        <OutreachWorkbenchTabHeader
          activeTab={tab}
          onTabChange={onTabChange}
          agents={summaryAgents}
          unreadReplyCount={unreadReplyCount}
        />
      </div>
      <div>
        {backToTop}
        {isTight || width < 960 ? (
          <Tooltip content="使用说明" placement="bottom" delay={300}>
            <IconButton {...help} label="使用说明" title="" />
          </Tooltip>
        ) : (
          <Button {...help} tone="quiet">
            使用说明
          </Button>
        )}
        <AskAi {...props} />
        <Button Icon={Plus} onClick={() => navigation.navigate(ROUTES.OUTREACH_NEW)}>
          {width < 800 ? '新建' : '新建触达助手'}
        </Button>
      </div>
    </header>
  );
}

/** Opens a chat with the selected assistant; with several to choose from, a menu. */
function AskAi({ agents, selectedAgentId, onOpenChat }: TopBarProps) {
  const now = useCurrentMinute();
  const [isOpen, setOpen] = useState(false);
  const hasMenu = selectedAgentId === null && agents.length > 1;
  const openChat = () => {
    const agent = agents.find(({ id }) => id === selectedAgentId) ?? agents[0];
    if (agent) onOpenChat(agent);
  };
  return (
    <ActionMenu
      name="选择助手开启 AI 对话"
      header={<p className={styles.menuHead}>选择助手开启 AI 对话</p>}
      open={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      width={260}
      maxHeight={340}
      actions={agents.map((agent) => ({
        key: String(agent.id),
        label: agent.name.trim() || `助手 #${agent.id}`,
        picture: <AgentAvatar avatarUrl={resolveOutreachAvatarId(agent)} size={24} borderRadius={6} />,
        note: <OutreachAssistantStatusPill state={resolveOutreachAssistantWorkState(agent, new Date(now))} />,
        run: () => onOpenChat(agent),
      }))}
    >
      {() => <AiGlowButton label="问问AI" onPress={() => (hasMenu ? setOpen(!isOpen) : openChat())} />}
    </ActionMenu>
  );
}
