/*
 * Turns the side state of the run reducer into panel tabs, either a company's details or the chat
 * of the runs. It holds no state of its own: activating and closing go back to the reducer as
 * events, and a new width goes to the caller. Whether at least one tab is open also drives a
 * navigation event and `useRoomForPanel`.
 */
import { Building2, MessageSquare } from 'lucide-react';
import { useEffect } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import type { CustomerTabItem } from '@/design/controls/tabs';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { emitCrossPlatformEvent } from '@/platform/events';
import { CompanyDetailScopedContent } from '@/prospects/shared-parts';
import { AudienceChatTab } from './AudienceChatTab';
import { AudienceSidePanel } from './AudienceSidePanel';
import type { AudienceWorkspaceTab } from './side-tabs';
import type { Run } from './use-run';
import type { useRunChatComposer } from './use-run-chat-composer';

interface Props {
  agent: AcquisitionAgent;
  agentName: string;
  run: Run;
  composer: ReturnType<typeof useRunChatComposer>;
  /** Null until the user has resized the panel. */
  width: number | null;
  onWidthChange: (width: number) => void;
}

/** The panel with the chat of the runs and the companies that the user has opened. */
export function OpenTabs({ agent, agentName, run, composer, width, onWidthChange }: Props) {
  const { dispatch, isRunActive, runChatId } = run;
  const { tabs, activeKey } = run.state.side;
  const hasTabs = tabs.length > 0;
  // Depends on the boolean, not on the tabs, so the event is emitted when the first tab opens but
  // not for a second one. Closing all tabs and opening one emits it again.
  useEffect(() => {
    if (hasTabs) emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
  }, [hasTabs]);
  useRoomForPanel(hasTabs);
  // The chat of the current runs takes precedence over the one stored in the agent's card. The
  // deletion check comes first, because the fallback could otherwise bring back the stored id.
  const companyChatId = composer.isChatDeleted
    ? null
    : (runChatId ?? agent.audience_card?.primary_chat_id ?? null);

  // A missing or blank company name falls back to a generic label. Unlike the chat, company
  // content is created for inactive tabs too.
  const toPanelTab = (tab: AudienceWorkspaceTab): CustomerTabItem => {
    if (tab.kind === 'company')
      return {
        key: tab.key,
        label: tab.company.display_name?.trim() || '公司详情',
        icon: <Building2 size={16} strokeWidth={1.8} aria-hidden />,
        content: (
          <CompanyDetailScopedContent
            company={tab.company}
            initialChatId={companyChatId}
            onOpenChatComposer={composer.openRunChatComposer}
            followUpLabel={composer.followUpLabel}
          />
        ),
      };
    // Only one chat can be selected at a time, so inactive chat tabs are not rendered.
    const isShown = tab.key === activeKey;
    return {
      key: tab.key,
      label: 'AI对话',
      icon: <MessageSquare size={16} strokeWidth={1.8} aria-hidden />,
      pinned: true,
      closable: false,
      content: isShown ? <AudienceChatTab chatId={tab.chatId} title={agentName} busy={isRunActive} /> : null,
    };
  };
  return (
    <AudienceSidePanel
      tabs={tabs.map(toPanelTab)}
      activeKey={activeKey}
      onActiveKeyChange={(key) => dispatch({ type: 'activate', key })}
      onCloseTab={(key) => dispatch({ type: 'close', key })}
      onCloseAll={() => dispatch({ type: 'closeAll' })}
      chosenWidth={width}
      onWidthChange={onWidthChange}
    />
  );
}
