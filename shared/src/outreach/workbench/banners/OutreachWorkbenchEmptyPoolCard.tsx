import { Funnel, Sparkles, Users, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { formatCount } from '@/platform/format-count';
import styles from './empty.module.css';
import type { OutreachWorkbenchEmptyPoolCardProps } from './props';

/** Replaces an empty list: explains why it is empty and how to add companies. */
export function OutreachWorkbenchEmptyPoolCard(props: OutreachWorkbenchEmptyPoolCardProps) {
  const { mode, prospectTotal, targetProfile, compact, acquireBusy, replenishBusy } = props;
  const { onClearFilters, onManualAdd, onReplenish, onStartAcquire } = props;
  if (mode === 'filtered_empty')
    return (
      <Empty
        compact={compact}
        Icon={Funnel}
        title="暂无符合条件的池内公司"
        text="当前搜索或筛选条件下没有匹配记录，可清空筛选后查看全部公司。"
      >
        <Button onClick={onClearFilters}>清空筛选条件</Button>
      </Empty>
    );
  if (mode === 'planning')
    return (
      <Empty
        compact={compact}
        title="正在后台匹配潜客并生成触达计划"
        text="AI 正在依据助手配置从潜客库挑选合适企业并规划首轮触达方案，结果将自动刷新，无需手动刷新页面。"
      />
    );
  if (mode === 'empty_with_prospects' || !onStartAcquire)
    return (
      <Empty
        compact={compact}
        Icon={Users}
        title="触达池暂无公司"
        text={addCompaniesText(prospectTotal, onStartAcquire !== undefined)}
      >
        {onManualAdd ? (
          <Button tone="primary" onClick={onManualAdd}>
            手动从潜客补池
          </Button>
        ) : null}
        {onReplenish ? (
          <ActionButton busy={replenishBusy} busyText="正在自动补池…" onClick={onReplenish}>
            自动按配置从潜客筛选入池
          </ActionButton>
        ) : null}
        {onStartAcquire ? (
          <ActionButton busy={acquireBusy} busyText="AI 获客进行中…" onClick={onStartAcquire}>
            获客
          </ActionButton>
        ) : null}
      </Empty>
    );
  return (
    <Empty
      compact={compact}
      Icon={Sparkles}
      title="还没有待触达的公司与潜客"
      text="点击下方按钮，将直接在右侧打开 AI 获客对话并自动带入你的触达目标画像开始获客。"
      note={
        targetProfile ? (
          <div className={styles.profile}>
            <h4>将自动带入的触达目标画像</h4>
            <p title={targetProfile}>{targetProfile}</p>
          </div>
        ) : null
      }
    >
      <ActionButton busy={acquireBusy} busyText="AI 获客进行中…" primary onClick={onStartAcquire}>
        使用触达画像 AI 获客
      </ActionButton>
    </Empty>
  );
}

/** Explains the buttons below. A `prospectTotal` of 0 means that it is unknown. */
function addCompaniesText(prospectTotal: number, offersSearch: boolean): string {
  if (!offersSearch) return '可手动挑选、自动按配置筛选入池。';
  const availability =
    prospectTotal > 0 ? `潜客库中已有 ${formatCount(prospectTotal)} 家潜客` : '你的潜客库中已有潜客';
  return `${availability}，可手动挑选、自动按配置筛选入池，或继续使用 AI 获客。`;
}

interface EmptyProps {
  compact: boolean;
  /** A spinner is shown if omitted. */
  Icon?: LucideIcon;
  title: string;
  text: string;
  note?: ReactNode;
  children?: ReactNode;
}
const Empty = ({ compact, Icon, title, text, note, children }: EmptyProps) => (
  <section className={styles.card} data-compact={compact || undefined}>
    <span className={styles.circle}>
      {Icon ? <Icon size={compact ? 16 : 22} aria-hidden /> : <Spinner size={compact ? 16 : 22} />}
    </span>
    <h3>{title}</h3>
    <p className={styles.text}>{text}</p>
    {note}
    <div className={styles.actions}>{children}</div>
  </section>
);

interface ActionButtonProps {
  busy: boolean;
  busyText: string;
  primary?: boolean;
  onClick: () => void;
  children: string;
}
const ActionButton = ({ busy, busyText, primary = false, onClick, children }: ActionButtonProps) => (
  <Button tone={primary ? 'primary' : 'plain'} disabled={busy} onClick={onClick}>
    {busy ? <Spinner size={14} color="currentColor" /> : null}
    {busy ? busyText : children}
  </Button>
);
