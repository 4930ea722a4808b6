/*
 * Renders the row above one assistant's companies: avatar, name, work state, the number waiting
 * today, and the actions. It keeps no state, so the caller's props decide everything shown. The
 * pool actions and the scope switch are built once as plain entries. They then become either
 * buttons or items of the card menu, depending on width and on whether the assistant is known.
 */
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
import { resolveOutreachAvatarId } from '../../model/avatar-of-assistant';
import { OutreachAgentCardMenu, OutreachAssistantStatusPill } from '../../shared-parts';
import { resolveOutreachScheduleEnabled } from '../../model/work-state';
import styles from './agent-header.module.css';
import type { OutreachWorkbenchAgentHeaderProps } from './props';

/**
 * Hidden from screen readers because a text label stands next to each of these icons.
 */
const icon = (Icon: LucideIcon) => <Icon size={16} aria-hidden />;

/** Stands above an assistant's companies and stays there while they are scrolled. */
export function OutreachWorkbenchAgentHeader(props: OutreachWorkbenchAgentHeaderProps) {
  const { agentId, name, avatarUrl, agent, readOnly = false, planning = false, narrow = false } = props;
  const { mode, collapsed = false, stickyTop = 0, pendingApproval, workToggleBusy = false } = props;
  const { onManualAdd, onReplenish, onSelectScope, onToggleCollapse, onToggleWork, onOpenConfig } = props;
  // The assistant's own schedule wins once it is known; before that the board's flag counts, and a
  // missing flag counts as working.
  const works = agent ? resolveOutreachScheduleEnabled(agent) : (props.enabled ?? true);
  const face = resolveOutreachAvatarId({
    id: agent?.id ?? agentId,
    avatar_url: agent?.avatar_url ?? avatarUrl,
  });
  // Without an assistant, with read-only access or without a callback, the pill gets no onPress
  // and only displays the state.
  const canToggle = agent && !readOnly && onToggleWork;
  // The menu is rendered only for a known assistant. A narrow header without one therefore keeps
  // its buttons and is marked with data-wraps instead.
  const inMenu = narrow && agent !== undefined;

  const isAlone = mode === 'single';
  // A read-only header or a missing callback leaves false or undefined in the list, which the
  // filter drops, so both renderings below can map it unchecked. While companies are being looked
  // for, the refill entry is disabled.
  const deeds = [
    !readOnly &&
      onManualAdd && {
        key: 'add',
        label: '手动补池',
        icon: icon(Plus),
        disabled: false,
        onPress: onManualAdd,
      },
    !readOnly &&
      onReplenish && {
        key: 'fill',
        label: inMenu && planning ? '补池中...' : '一键自动补池',
        icon: planning ? <Spinner size={16} /> : icon(Sparkles),
        disabled: planning,
        onPress: onReplenish,
      },
  ].filter((deed) => deed !== false && deed !== undefined);
  // Stays available to read-only users, as it only changes what is shown. The icon serves the
  // menu; the button version carries its arrow in the text.
  const scope = onSelectScope && {
    key: 'scope',
    label: isAlone ? '返回全部助手' : '只看该助手',
    icon: icon(isAlone ? ArrowLeft : ArrowRight),
    onPress: onSelectScope,
  };
  // The configuration and collapse buttons never move into the menu. Collapsing is offered only in
  // 'all' mode, where other groups can stand below.
  return (
    <header
      className={styles.header}
      style={{ top: stickyTop }}
      data-wraps={(narrow && !inMenu) || undefined}
    >
      <AgentAvatar size={24} name={name} avatarUrl={face} />
      <h3 title={name}>{name}</h3>
      <OutreachAssistantStatusPill
        {...(agent ? { agent } : { state: works ? 'working' : 'paused' })}
        {...(workToggleBusy ? { labelOverride: '处理中...' } : {})}
        disabled={workToggleBusy}
        accessibilityLabel={works ? '暂停工作' : '恢复工作'}
        {...(canToggle ? { onPress: onToggleWork } : {})}
      />
      <p>· 今日待办 {pendingApproval}</p>
      <div className={styles.deeds}>
        {inMenu
          ? null
          : deeds.map((deed) => (
              <Button
                key={deed.key}
                size="small"
                tone="quiet"
                disabled={deed.disabled}
                onClick={deed.onPress}
              >
                {deed.icon}
                {deed.label}
              </Button>
            ))}
        {onOpenConfig ? (
          <Button size="small" tone="quiet" Icon={Settings} onClick={onOpenConfig}>
            修改触达配置
          </Button>
        ) : null}
        {!inMenu && scope ? (
          <Button size="small" tone="quiet" onClick={scope.onPress}>
            {isAlone ? '← 返回全部助手' : '只看该助手 →'}
          </Button>
        ) : null}
        {mode === 'all' && onToggleCollapse ? (
          <Button size="small" tone="quiet" aria-expanded={!collapsed} onClick={onToggleCollapse}>
            {icon(collapsed ? ChevronDown : ChevronUp)}
            {collapsed ? '展开' : '收起'}
          </Button>
        ) : null}
        {agent ? (
          <OutreachAgentCardMenu
            agent={agent}
            showEdit={false}
            iconSize={16}
            extraMenuItems={inMenu ? [...deeds, ...(scope ? [scope] : [])] : []}
          />
        ) : null}
      </div>
    </header>
  );
}
