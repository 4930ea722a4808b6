/*
 * Shows which audience is open and what its run is doing, with the actions that fit its owner or a
 * colleague. The status is derived from the run state, the schedule flag and the credit balance.
 * Starting, configuring and deleting only ask the parent for a dialog; the chat opens through the
 * run reducer, and the other actions navigate or toggle the schedule. `AudienceSwitcher` and
 * `MoreMenu` each keep just the open state of their own menu.
 */
import {
  Check,
  ChevronDown,
  ChevronLeft,
  Clock,
  CopyPlus,
  Ellipsis,
  History,
  MessageSquare,
  Search,
  SlidersHorizontal,
  Sparkles,
  Trash2,
} from 'lucide-react';
import { useState } from 'react';
import { buildAgentHubUrl, buildAgentUrl, navigateAgentUrl, pushNewAudienceFromCopy } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';
import { buildAgentRunEstimate } from '@/agents/model/run-cost';
import { AGENT_COPY } from '@/agents/model/texts';
import { isUnlimited } from '@/credit/member-type';
import { useCreditContext } from '@/credit/store';
import { useAgentContext } from '@/agents/store';
import { Button, IconButton } from '@/design/controls/button';
import { Switch } from '@/design/controls/checkbox';
import { ActionMenu, buttonTrigger, type MenuAction } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { AgentAvatar } from '@/design/icons-product';
import type { OpenDialog } from '../dialogs/AudienceDialogs';
import { hasRunOutOfPoints } from './run-state';
import type { Run } from './use-run';
import styles from './workspace.module.css';

interface Props {
  agent: AcquisitionAgent;
  agentName: string;
  /** A colleague's audience is read-only. */
  isOwn: boolean;
  run: Run;
  /** "12 / 20 家", or "12 家" without a target. */
  progress: string;
  onOpenDialog: (dialog: OpenDialog['dialog']) => void;
  /**
   * The `unknown` result admits an asynchronous handler, but this component does not wait for it.
   * The switch shows `agent.schedule_enabled`, so it changes only when the agent does.
   */
  onToggleAutoRun: (isOn: boolean) => unknown;
}

/** The name, run status and actions of the audience. */
export function WorkspaceHeader({
  agent,
  agentName,
  isOwn,
  run,
  progress,
  onOpenDialog,
  onToggleAutoRun,
}: Props) {
  const { isRunActive, runChatReplying, startBlocked, runChatId } = run;
  // A schedule flag that is missing or null counts as off.
  const isAutomatic = agent.schedule_enabled === true;
  const points = useCreditContext(({ account, credit, quotaEnabled, remainingQuota, creditLoaded }) => {
    // Until the balance is loaded, it is assumed to suffice.
    if (!creditLoaded) return Infinity;
    // Comes before the check for an unlimited account, so an enabled quota limits those accounts
    // as well.
    if (quotaEnabled) return remainingQuota;
    return isUnlimited(account) ? Infinity : credit;
  });
  const { perLeadPoints } = buildAgentRunEstimate(agent.prompt_slots ?? {});
  // With 50 points per company, a run that found 3 of 10 has run out at 10 points left but not at
  // 80. A run that found all 10 has not run out, whatever remains. An infinite balance keeps the
  // note away while credit is loading.
  const isOutOfPoints = isOwn && hasRunOutOfPoints(run.state, points, perLeadPoints);
  // Passes `runChatId` even if it is null, so each control has to exclude that case: the header
  // button and the history entry are disabled, and the menu's chat entry is left out.
  const openChat = () => run.dispatch({ type: 'openChat', chatId: runChatId });
  // An active run takes precedence over a replying chat. The label only gives the reason;
  // `startBlocked` alone decides whether the button is disabled.
  const startLabel = isRunActive ? '找客中…' : runChatReplying ? '对话中…' : AGENT_COPY.start;
  // The separator belongs to the start of the second group. Without a chat, its first entry is
  // missing, so the configuration entry takes over the separator; with a chat, it must not add a
  // second one.
  const moreActions: MenuAction[] = [
    {
      label: '自动找客',
      Icon: Clock,
      note: <span className={styles.note}>{isAutomatic ? '已开启' : '未开启'}</span>,
      run: () => onToggleAutoRun(!isAutomatic),
    },
    ...(runChatId === null
      ? []
      : [{ label: '打开对话', Icon: MessageSquare, hasSeparator: true, run: openChat }]),
    {
      label: '打开客群配置',
      Icon: SlidersHorizontal,
      hasSeparator: runChatId === null,
      run: () => onOpenDialog('conditions'),
    },
    {
      label: '查看最近一次执行过程',
      Icon: History,
      hasSeparator: true,
      disabled: runChatId === null,
      run: openChat,
    },
    { label: '基于此客群新建', Icon: CopyPlus, run: () => pushNewAudienceFromCopy(agent.id) },
    { label: '删除客群', Icon: Trash2, isDanger: true, run: () => onOpenDialog('delete') },
  ];
  // An active run replaces both the points note and the automatic switch. Without one, the owner
  // can see the note and the switch side by side.
  return (
    <header className={styles.head}>
      <Button
        tone="quiet"
        Icon={ChevronLeft}
        className={styles.back}
        aria-label="返回我的客群"
        onClick={() => navigateAgentUrl(buildAgentHubUrl())}
      >
        <span>
          返回<span className={styles.wideOnly}>我的客群</span>
        </span>
      </Button>
      <AudienceSwitcher agentId={agent.id} agentName={agentName} />
      {isOutOfPoints && !isRunActive ? (
        <span className={styles.status}>
          小鱼干不足 · 上次找到 {run.state.summary?.latest_run?.found_count} 家
        </span>
      ) : null}
      {isRunActive ? (
        <span className={styles.status} role="status">
          <i />
          找客中 · 已找到 {progress}
        </span>
      ) : isOwn ? (
        <span className={styles.autoRun}>
          自动找客
          <Switch
            label={isAutomatic ? '自动找客已开启' : '自动找客未开启'}
            hidesLabel
            checked={isAutomatic}
            onChange={onToggleAutoRun}
          />
        </span>
      ) : (
        <span className={styles.autoRun}>同事的客群</span>
      )}
      <div className={styles.actions}>
        <Button Icon={Sparkles} aria-label="打开对话" disabled={runChatId === null} onClick={openChat}>
          <span>
            <span className={styles.wideOnly}>打开</span>对话
          </span>
        </Button>
        {isOwn ? (
          <>
            <Button Icon={SlidersHorizontal} aria-label="客群配置" onClick={() => onOpenDialog('conditions')}>
              <span>
                <span className={styles.wideOnly}>客群</span>配置
              </span>
            </Button>
            <Button
              tone="primary"
              Icon={startBlocked ? undefined : Search}
              disabled={startBlocked}
              onClick={() => onOpenDialog('run')}
            >
              {startLabel}
            </Button>
            <MoreMenu actions={moreActions} />
          </>
        ) : null}
      </div>
    </header>
  );
}

/**
 * The heading itself opens the menu. Its own label keeps the heading's accessible name to the
 * audience, while the pressable inside it describes the switching.
 */
function AudienceSwitcher({ agentId, agentName }: { agentId: number; agentName: string }) {
  const agents = useAgentContext((state) => state.agents);
  const [isOpen, setOpen] = useState(false);
  return (
    <h1 aria-label={agentName}>
      <ActionMenu
        name="切换客群"
        open={isOpen}
        onOpenChange={setOpen}
        placement="bottom-start"
        offset={6}
        width={320}
        maxHeight={320}
        actions={agents.map(({ id, name, avatar_url }) => ({
          key: String(id),
          label: name,
          picture: <AgentAvatar avatarUrl={avatar_url ?? null} name={name} size={24} />,
          note: id === agentId ? <Check size={16} aria-label="当前客群" /> : null,
          // Choosing the current audience does not navigate, so its workspace stays as it is.
          run: () => {
            if (id !== agentId) navigateAgentUrl(buildAgentUrl(id));
          },
        }))}
      >
        {(trigger) => (
          <GeneralPressable
            {...trigger}
            className={styles.switcher}
            accessibilityLabel={`切换客群，当前 ${agentName}`}
          >
            <span className="sw-one-line">{agentName}</span>
            <ChevronDown size={16} aria-hidden />
          </GeneralPressable>
        )}
      </ActionMenu>
    </h1>
  );
}

/**
 * Keeping the open state here means that opening the menu re-renders this component and not the
 * whole header. `buttonTrigger` adapts the trigger's props to `IconButton`; the switcher's
 * pressable takes them directly.
 */
function MoreMenu({ actions }: { actions: MenuAction[] }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <ActionMenu
      name="客群操作"
      open={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      offset={6}
      width={240}
      maxHeight={300}
      actions={actions}
    >
      {(trigger) => <IconButton Icon={Ellipsis} label="更多操作" {...buttonTrigger(trigger)} />}
    </ActionMenu>
  );
}
