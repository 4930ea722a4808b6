import { useState } from 'react';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { CreditProvider } from '@/credit/store';
import type { GalleryEntry } from '@/design/gallery-entry';
import { NavigationProvider } from '@/navigation/navigation-context';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { OutreachProvider } from '../../store';
import type { OutreachWorkbenchTab } from '../../workbench-url';
import { EXAMPLE_ASSISTANTS } from '../example-assistants';
import { OutreachPointsHoldBanner } from './OutreachPointsHoldBanner';
import { OutreachWorkbenchAgentHeader } from './OutreachWorkbenchAgentHeader';
import { OutreachWorkbenchEmptyPoolCard } from './OutreachWorkbenchEmptyPoolCard';
import { OutreachWorkbenchStatusEmpty } from './OutreachWorkbenchStatusEmpty';
import { OutreachWorkbenchTabHeader } from './OutreachWorkbenchTabHeader';
import { OutreachZeroPendingBanner } from './OutreachZeroPendingBanner';
import type { OutreachWorkbenchAgentHeaderProps } from './props';

const noop = () => undefined;
const Stores = ({ children }: { children: React.ReactNode }) => (
  <AuthProvider>
    <NavigationUIProvider>
      <NavigationProvider>
        <ChatProvider>
          <CreditProvider>
            <OutreachProvider>
              <div style={{ display: 'grid', gap: 16, width: 960 }}>{children}</div>
            </OutreachProvider>
          </CreditProvider>
        </ChatProvider>
      </NavigationProvider>
    </NavigationUIProvider>
  </AuthProvider>
);

function Head({ width, ...more }: Partial<OutreachWorkbenchAgentHeaderProps> & { width?: number }) {
  const [collapsed, setCollapsed] = useState(false);
  const agent = 'agent' in more ? more.agent : EXAMPLE_ASSISTANTS.working;
  return (
    <div style={{ width }}>
      <OutreachWorkbenchAgentHeader
        agentId={agent?.id ?? 24}
        name={agent?.name ?? 'Luna'}
        avatarUrl={null}
        enabled
        pendingApproval={3}
        readOnly={false}
        planning={false}
        workToggleBusy={false}
        narrow={false}
        stickyTop={0}
        mode="all"
        onToggleWork={noop}
        onManualAdd={noop}
        onReplenish={noop}
        onOpenConfig={noop}
        onSelectScope={noop}
        onToggleCollapse={() => setCollapsed(!collapsed)}
        {...more}
        agent={agent}
        collapsed={collapsed}
      />
    </div>
  );
}

function Tabs() {
  const [tab, setTab] = useState<OutreachWorkbenchTab>('workbench');
  const agents = [{ agent_id: 1, agent_name: 'Luna', pending_approval: 12, total: 45 }];
  return (
    <OutreachWorkbenchTabHeader activeTab={tab} onTabChange={setTab} agents={agents} unreadReplyCount={120} />
  );
}
const PROFILE =
  '德国、荷兰与比利时的灯具批发商和户外照明工程商，年采购额 50 万欧元以上，有自己的仓库，经营 LED 面板、庭院灯和路灯，近两年从中国或越南进口过同类产品，决策人是采购经理或产品经理，愿意先用样品和小批量试单，重视 CE、RoHS 认证与稳定的交期。';
const empty = {
  prospectTotal: 0,
  targetProfile: PROFILE,
  replenishBusy: false,
  acquireBusy: false,
  compact: false,
  onClearFilters: noop,
  onManualAdd: noop,
  onReplenish: noop,
  onStartAcquire: noop,
};
export default {
  title: '工作台的标题、横幅和空状态',
  wide: true,
  states: {
    分页: <Tabs />,
    助手标题: (
      <Stores>
        <Head />
        <Head agent={EXAMPLE_ASSISTANTS.paused} planning />
        <Head agent={EXAMPLE_ASSISTANTS.resting} mode="single" workToggleBusy />
        <Head agent={EXAMPLE_ASSISTANTS.working} readOnly />
        <Head agent={undefined} enabled={false} />
        <Head agent={EXAMPLE_ASSISTANTS.resting} narrow width={560} />
        <Head agent={undefined} narrow width={560} />
      </Stores>
    ),
    小鱼干: (
      <Stores>
        <OutreachPointsHoldBanner heldSteps={12} pointsBalance={0} />
        <OutreachPointsHoldBanner heldSteps={0} pointsBalance={99} />
      </Stores>
    ),
    没有公司: (
      <Stores>
        <OutreachWorkbenchEmptyPoolCard {...empty} mode="empty_no_prospects" />
        <OutreachWorkbenchEmptyPoolCard
          {...empty}
          mode="empty_with_prospects"
          prospectTotal={128}
          replenishBusy
        />
        <OutreachWorkbenchEmptyPoolCard {...empty} mode="filtered_empty" />
        <OutreachWorkbenchEmptyPoolCard {...empty} mode="planning" />
        <OutreachWorkbenchEmptyPoolCard {...empty} mode="empty_no_prospects" acquireBusy compact />
      </Stores>
    ),
    状态为空: (
      <Stores>
        <OutreachWorkbenchStatusEmpty status="pending_approval" compact={false} />
        <OutreachWorkbenchStatusEmpty status="in_progress" compact />
        <OutreachWorkbenchStatusEmpty status="paused" compact />
      </Stores>
    ),
    今日已清空: (
      <Stores>
        <OutreachZeroPendingBanner approvedCount={9} compact={false} />
        <OutreachZeroPendingBanner approvedCount={0} compact />
      </Stores>
    ),
  },
} satisfies GalleryEntry;
