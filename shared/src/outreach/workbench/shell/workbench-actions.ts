import { showGlobalToast } from '@/design/theme';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import type { OutreachPoolMember } from '../../model/member';
import { REVISE_PLAN, REVISE_PLANS } from '../model/step-facts';
import { buildRecordsDrillAddress, type WorkbenchAddress } from '../../workbench-url';
import { prospectTab, type ProspectTabOptions } from './create-side-tab';
import type { AssistantChats } from './use-assistant-chats';
import type { SidePanels } from './use-panels';

interface Frame {
  agents: readonly OutreachAssistant[];
  /** The selected assistant; null: all. */
  agentId: number | null;
  navigateTo: (address: WorkbenchAddress) => void;
  panels: SidePanels;
  chats: AssistantChats;
}

/** Opens what the tabs refer to: companies, their mails and plans, and the data behind a figure. */
export function createWorkbenchActions({ agents, agentId, navigateTo, panels, chats }: Frame) {
  const openProspect = (
    member: OutreachPoolMember,
    companyAgentId: number | null,
    options: ProspectTabOptions = {},
  ) =>
    panels.confirmUnsaved(() =>
      panels.showTab(prospectTab(member, companyAgentId, options), { replace: Boolean(options.tab) }),
    );

  const openRecords = (companyBasicId: number, recordId: number | null, companyAgentId: number) => {
    // The company's panel would cover the mails.
    panels.close();
    showGlobalToast(recordId ? '已定位到该封发信记录' : '已切换为查看该客户的发信记录', 'info');
    navigateTo({
      tab: 'email_records',
      // The board may belong to another assistant than the one that wrote to the company.
      agentId: agentId === null ? null : companyAgentId || agentId,
      companyBasicId,
      recordId: recordId ?? undefined,
    });
  };

  /** Opens the chat about one company's plan; for several companies, a new chat with the assistant. */
  const adjustPlan = (companyAgentId: number, members: readonly OutreachPoolMember[], preset?: string) => {
    const [company, ...others] = members;
    if (!company) return;
    if (!others.length) {
      const message = preset ?? REVISE_PLAN;
      openProspect(company, companyAgentId, { tab: 'revise', preset: { message, key: Date.now() } });
      return;
    }
    panels.confirmUnsaved(() => {
      const agent = agents.find(({ id }) => id === companyAgentId) ?? agents[0];
      chats.openChat(agent, 'assistant', { isNew: true });
      chats.fillComposer(NEW_CHAT_ID, preset ?? REVISE_PLANS);
    });
  };

  const openFigure = (figure: OutreachDashboardDrill) => {
    if (figure.tab === 'email_records') navigateTo(buildRecordsDrillAddress(figure, agentId));
    else if (figure.tab === 'prospect_pool')
      navigateTo({ agentId, poolStatus: figure.pool_status, adviceStates: figure.advice_states });
    else showGlobalToast('已为你更新当前看板筛选视角', 'warning');
  };
  return { openProspect, openRecords, adjustPlan, openFigure };
}
