import { Building2, ChevronDown, ChevronRight, Plus, Settings } from 'lucide-react';
import { useId, useState, type ReactNode } from 'react';
import { IconButton } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { Tooltip } from '@/design/controls/tooltip';
import { formatCount } from '@/platform/format-count';
import { GroupHelp, PoolHelp } from './GroupHelp';
import styles from './nav.module.css';
import { useProspectNav, type ProspectNavSnapshot } from './nav-snapshot';

const LoadingText = ({ text }: { text: string }) => (
  <p className={styles.note} role="status">
    <Spinner size={14} />
    {text}
  </p>
);

/** The sidebar's navigation for prospects: all, one group, or one assistant's pool. */
export function ProspectNav() {
  const nav = useProspectNav();
  return (
    <section className={styles.nav} aria-label="潜客分组">
      <h2>潜客分组</h2>
      {nav ? <Choices nav={nav} /> : <LoadingText text="加载潜客筛选…" />}
    </section>
  );
}

function Choices({ nav }: { nav: ProspectNavSnapshot }) {
  const { allCount, onPressManage, onPressAddSeaGroup } = nav;
  return (
    <>
      <button
        type="button"
        className={styles.row}
        aria-current={nav.isAllShown || undefined}
        onClick={nav.onShowAll}
      >
        <Building2 size={16} aria-hidden />
        <strong className={styles.name}>全部潜客</strong>
        <small>{allCount === null ? null : formatCount(allCount)}</small>
      </button>
      <Group
        title="公海分组"
        help={<GroupHelp />}
        tool={
          onPressAddSeaGroup ? (
            <Tooltip content="添加公海分组" placement="bottom" delay={200}>
              <IconButton
                Icon={Plus}
                label="添加公海分组"
                title=""
                className={styles.add}
                onClick={onPressAddSeaGroup}
              />
            </Tooltip>
          ) : null
        }
        loading={nav.seaGroupsLoading ? '加载公海…' : null}
        onRetry={nav.onRetrySeaGroups}
        empty="暂无公海分组"
        entries={nav.seaGroups.map(({ id, name, member_count }) => ({ id, name, count: member_count }))}
        activeId={nav.activeSeaGroupId}
        onSelect={nav.onSelectSeaGroup}
      />
      <Group
        title="智能触达池"
        help={<PoolHelp />}
        loading={nav.outreachPoolsLoading ? '加载触达池…' : null}
        onRetry={nav.onRetryOutreachPools}
        empty="暂无触达池"
        entries={nav.outreachPools.map(({ id, name, memberCount }) => ({ id, name, count: memberCount }))}
        activeId={nav.activeOutreachAgentId}
        onSelect={nav.onSelectOutreachPool}
      />
      {onPressManage ? (
        <div className={styles.manage}>
          <button type="button" className={styles.row} onClick={onPressManage}>
            <Settings size={16} aria-hidden />
            <span className={styles.name}>管理公海分组</span>
          </button>
        </div>
      ) : null}
    </>
  );
}

interface GroupProps {
  title: string;
  help: ReactNode;
  tool?: ReactNode;
  /** Text while loading. */
  loading: string | null;
  /** Set if loading failed. */
  onRetry: (() => unknown) | undefined;
  empty: string;
  entries: readonly { id: number; name: string; count?: number | null | undefined }[];
  activeId: number | null;
  /** Null if the active entry was pressed. */
  onSelect: (id: number | null) => void;
}

function Group({ title, help, tool, loading, onRetry, empty, entries, activeId, onSelect }: GroupProps) {
  const [isOpen, setIsOpen] = useState(true);
  const bodyId = useId();
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  let body: ReactNode = (
    <ControlGroup role="group" label={title}>
      {entries.map(({ id, name, count }) => (
        <Tooltip key={id} content={name} placement="right" delay={300} maxWidth={320}>
          <button
            type="button"
            className={styles.row}
            aria-current={id === activeId || undefined}
            onClick={() => onSelect(id === activeId ? null : id)}
          >
            <span className={styles.name}>{name}</span>
            {typeof count === 'number' ? <small>{formatCount(count)}</small> : null}
          </button>
        </Tooltip>
      ))}
    </ControlGroup>
  );
  if (loading) body = <LoadingText text={loading} />;
  else if (onRetry) body = <LoadFailure text={`${title}加载失败`} onRetry={onRetry} />;
  else if (!entries.length) body = <p className={styles.note}>{empty}</p>;
  return (
    <div>
      <div className={styles.head}>
        <button
          type="button"
          className={styles.toggle}
          aria-expanded={isOpen}
          aria-controls={bodyId}
          onClick={() => setIsOpen(!isOpen)}
        >
          <Chevron size={14} aria-hidden />
          {title}
        </button>
        {help}
        {tool}
      </div>
      <div id={bodyId} className={styles.body} hidden={!isOpen}>
        {body}
      </div>
    </div>
  );
}
