/*
 * Draws one audience as a list item and passes the user's choices on to the hub. Status, chips and
 * schedule text are derived from the agent record on each render; the card itself keeps only
 * whether its menu is open. Every callback hands back the same `agent`, so the card needs no
 * knowledge of dialogs or requests. Without `isOwn`, the menu, the switch and the run button are
 * left out, and only entering the workspace remains.
 */
import {
  ArrowRight,
  CopyPlus,
  EllipsisVertical,
  Play,
  RefreshCw,
  SlidersHorizontal,
  Trash2,
  Zap,
} from 'lucide-react';
import { memo, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { Button } from '@/design/controls/button';
import { Switch } from '@/design/controls/checkbox';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { AgentAvatar } from '@/design/icons-product';
import { openContextMenu } from '@/design/screen/row-press';
import { formatCount } from '@/platform/format-count';
import {
  chipsOf,
  formatAudienceLastRunText,
  formatAudienceScheduleText,
  resolveAudienceCardStatus,
  hasAutoRun,
} from '../rules/card';
import { toCount } from '../rules/values';
import styles from './card.module.css';

/**
 * Each callback takes the agent, so that one object can serve every card. Callbacks bound to a
 * single audience would need an object per card and defeat the `memo` below.
 */
export interface AudienceActions {
  onSelect: (agent: AcquisitionAgent) => void;
  onQuickRun: (agent: AcquisitionAgent) => void;
  /**
   * `isOn` is the state the user wants. The result may be a promise, which the card ignores: the
   * switch moves when the record changes.
   */
  onToggleAutoRun: (agent: AcquisitionAgent, isOn: boolean) => unknown;
  onCopy: (agent: AcquisitionAgent) => void;
  onConfigure: (agent: AcquisitionAgent) => void;
  onDelete: (agent: AcquisitionAgent) => void;
}

/**
 * The card of an audience with its conditions, results and schedule. Its "enter" button covers the whole card, so that a
 * click anywhere opens the workspace.
 */
export const AudienceHubCard = memo(function AudienceHubCard({
  agent,
  isOwn,
  actions,
}: {
  agent: AcquisitionAgent;
  /** A colleague's audience is read-only. */
  isOwn: boolean;
  actions: AudienceActions;
}) {
  // `audience_card` can be missing, for example on an audience without results, so each access to
  // it below is optional.
  const { audience_card: card, avatar_url } = agent;
  // `||` rather than `??`, because the name can be an empty string. The result also goes into the
  // labels of the buttons, which would otherwise end without a name.
  const name = agent.name || '未命名客群';
  // `status` selects the styles, the icon, the line about the last run and the form of the run
  // button; `text` is only displayed, such as 找客中 3/10.
  const { status, text } = resolveAudienceCardStatus(agent);
  const chips = chipsOf(agent);
  // Kept as a number for the comparison below: at 0 the note about new customers is left out
  // instead of showing +0.
  const today = toCount(card?.today_new_count);
  // The schedule row appears on every own audience, as it holds the switch, but on a colleague's
  // only while automatic runs are on.
  const isAutomatic = hasAutoRun(agent);
  // Held here rather than in `CardMenu`, because a right click anywhere on the card opens the menu
  // as well as its button.
  const [isMenuOpen, setMenuOpen] = useState(false);
  return (
    // Keyboard users open the same menu with the button in the card.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <li
      className={styles.card}
      data-status={status}
      onContextMenu={isOwn ? openContextMenu(() => setMenuOpen(true)) : undefined}
    >
      <div className={styles.head}>
        <AgentAvatar avatarUrl={avatar_url ?? null} name={name} size={36} />
        <h2 className="sw-one-line" title={name}>
          {name}
        </h2>
        <span className={styles.status}>
          {status === 'running' ? <i /> : null}
          {status === 'auto' ? <Zap size={12} aria-hidden /> : null}
          {text}
        </span>
        {isOwn ? (
          <CardMenu
            agent={agent}
            name={name}
            actions={actions}
            open={isMenuOpen}
            onOpenChange={setMenuOpen}
          />
        ) : null}
      </div>
      {chips.length ? (
        <ul className={styles.chips} aria-label="条件">
          {chips.map((chip, index) => (
            // Texts are not unique.
            <li key={index} className="sw-one-line">
              {chip}
            </li>
          ))}
        </ul>
      ) : null}
      <p className={styles.counts}>
        <b>{formatCount(toCount(card?.customer_count))}</b>
        <span>家客户</span>
        {today > 0 ? <em>+{today} 今日新增</em> : null}
        <small className="sw-one-line">
          {status === 'running' ? '正在找客' : formatAudienceLastRunText(card?.latest_run_at)}
        </small>
      </p>
      {isOwn || isAutomatic ? (
        <div className={styles.schedule} data-on={isAutomatic || undefined}>
          <span className="sw-one-line">{formatAudienceScheduleText(agent)}</span>
          {isOwn ? (
            <Switch
              label={isAutomatic ? '关闭自动找客' : '开启自动找客'}
              hidesLabel
              checked={isAutomatic}
              onChange={(isOn) => actions.onToggleAutoRun(agent, isOn)}
            />
          ) : null}
        </div>
      ) : null}
      <div className={styles.foot}>
        {isOwn ? (
          <QuickRun status={status} name={name} onPress={() => actions.onQuickRun(agent)} />
        ) : (
          <span className={styles.noRun}>同事的客群</span>
        )}
        <button
          type="button"
          className={styles.enter}
          aria-label={`进入客群 ${name}`}
          onClick={() => actions.onSelect(agent)}
        >
          <span>
            进入<b>工作区</b>
          </span>
          <ArrowRight size={14} aria-hidden />
        </button>
      </div>
    </li>
  );
});

interface QuickRunProps {
  /**
   * Taken from the return type of the resolver, so that a renamed status fails the type check
   * here.
   */
  status: ReturnType<typeof resolveAudienceCardStatus>['status'];
  name: string;
  onPress: () => void;
}
/**
 * Offers the run that fits the status: none while running, a first run for 'pending', and another
 * batch for the rest, such as 'auto' and 'manual'.
 */
function QuickRun({ status, name, onPress }: QuickRunProps) {
  // Text takes the place of the button, so the card cannot ask for a second run while one is under
  // way.
  if (status === 'running') return <span className={styles.noRun}>找客中…</span>;
  // `as const` keeps each pair a tuple. Without it, both names would get the union of string and
  // icon type, and `Icon` could not be passed to the button.
  const [label, Icon] =
    status === 'pending' ? (['开始找客', Play] as const) : (['再找一批', RefreshCw] as const);
  return (
    <Button
      size="small"
      Icon={Icon}
      className={status === 'pending' ? styles.firstRun : undefined}
      aria-label={`${label}：${name}`}
      onClick={onPress}
    >
      {label}
    </Button>
  );
}

/**
 * The open state is controlled by the card: the menu reports changes through `onOpenChange` and
 * shows what comes back in `open`.
 */
interface CardMenuProps {
  agent: AcquisitionAgent;
  name: string;
  actions: AudienceActions;
  open: boolean;
  onOpenChange: (open: boolean) => void;
}
function CardMenu({ agent, name, actions, open, onOpenChange }: CardMenuProps) {
  return (
    <ActionMenu
      name={`客群操作：${name}`}
      actions={[
        { label: '基于此客群新建', Icon: CopyPlus, run: () => actions.onCopy(agent) },
        { label: '客群配置', Icon: SlidersHorizontal, run: () => actions.onConfigure(agent) },
        {
          label: '删除客群',
          Icon: Trash2,
          isDanger: true,
          hasSeparator: true,
          // Only reports the choice; the hub answers it by opening the delete dialog.
          run: () => actions.onDelete(agent),
        },
      ]}
      open={open}
      onOpenChange={onOpenChange}
      placement="bottom-end"
      offset={6}
      width={200}
      maxHeight={220}
    >
      {(trigger) => (
        <GeneralPressable {...trigger} accessibilityLabel={`更多操作：${name}`} className={styles.menu}>
          <EllipsisVertical size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
