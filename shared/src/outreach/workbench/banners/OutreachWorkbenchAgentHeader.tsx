import {
  ArrowLeft,
  ArrowRight,
  ChevronDown,
  ChevronUp,
  Plus,
  Settings,
  Sparkles,
  type LucideIcon,
} from 'lucide-react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { AgentAvatar } from '@/design/icons-product';
import { useCurrentMinute } from '@/platform/time';
import { resolveOutreachAvatarId } from '../../model/assistant-avatar';
import { OutreachAgentCardMenu, OutreachAssistantStatusPill } from '../../shared-parts';
import { resolveOutreachAssistantWorkState } from '../../model/work-state';
import styles from './agent-header.module.css';
import type { OutreachWorkbenchAgentHeaderProps } from './props';

const actionIcon = (Icon: LucideIcon) => <Icon size={16} aria-hidden />;

/** Sticky header above an assistant's companies. */
export function OutreachWorkbenchAgentHeader(props: OutreachWorkbenchAgentHeaderProps) {
  const { agentId, name, avatarUrl, agent, enabled, readOnly, planning, narrow, collapsed } = props;
  const { mode, stickyTop, pendingApproval, workToggleBusy, onToggleWork, onOpenConfig } = props;
  const now = useCurrentMinute();
  const stateOnBoard = enabled ? 'working' : 'paused';
  const workState = agent ? resolveOutreachAssistantWorkState(agent, new Date(now)) : stateOnBoard;
  const avatarId = resolveOutreachAvatarId({
    id: agent?.id ?? agentId,
    avatar_url: agent?.avatar_url ?? avatarUrl,
  });
  // A narrow header moves most actions into the assistant's menu, which needs `agent`.
  const usesMenu = narrow && agent !== undefined;
  const isSingle = mode === 'single';
  const fillActions = readOnly
    ? []
    : [
        {
          key: 'add',
          label: '手动补池',
          icon: actionIcon(Plus),
          disabled: false,
          onPress: props.onManualAdd,
        },
        {
          key: 'fill',
          label: usesMenu && planning ? '补池中...' : '一键自动补池',
          icon: planning ? <Spinner size={16} /> : actionIcon(Sparkles),
          disabled: planning,
          onPress: props.onReplenish,
        },
      ];
  const scopeAction = {
    key: 'scope',
    label: isSingle ? '返回全部助手' : '只看该助手',
    icon: actionIcon(isSingle ? ArrowLeft : ArrowRight),
    onPress: props.onSelectScope,
  };
  return (
    <header
      className={styles.header}
      style={{ top: stickyTop }}
      data-wraps={(narrow && !usesMenu) || undefined}
    >
      <AgentAvatar size={24} name={name} avatarUrl={avatarId} />
      <h3 title={name}>{name}</h3>
      <OutreachAssistantStatusPill
        state={workState}
        labelOverride={workToggleBusy ? '处理中...' : undefined}
        disabled={workToggleBusy}
        accessibilityLabel={workState === 'paused' ? '恢复工作' : '暂停工作'}
        onPress={agent && !readOnly ? onToggleWork : undefined}
      />
      <p>· 今日待办 {pendingApproval}</p>
      <div className={styles.actions}>
        {(usesMenu ? [] : fillActions).map(({ key, disabled, onPress, icon, label }) => (
          <Button key={key} size="small" tone="quiet" disabled={disabled} onClick={onPress}>
            {icon}
            {label}
          </Button>
        ))}
        <Button size="small" tone="quiet" Icon={Settings} onClick={onOpenConfig}>
          修改触达配置
        </Button>
        {usesMenu ? null : (
          <Button size="small" tone="quiet" onClick={scopeAction.onPress}>
            {isSingle ? '← 返回全部助手' : '只看该助手 →'}
          </Button>
        )}
        {props.onToggleCollapse ? (
          <Button size="small" tone="quiet" aria-expanded={!collapsed} onClick={props.onToggleCollapse}>
            {actionIcon(collapsed ? ChevronDown : ChevronUp)}
            {collapsed ? '展开' : '收起'}
          </Button>
        ) : null}
        {agent ? (
          <OutreachAgentCardMenu
            agent={agent}
            showEdit={false}
            extraMenuItems={usesMenu ? [...fillActions, scopeAction] : []}
          />
        ) : null}
      </div>
    </header>
  );
}
