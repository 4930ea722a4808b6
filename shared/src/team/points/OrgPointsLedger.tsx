/*
 * Shows the ledger with its toolbar and fetches further pages as the reader nears the end. The
 * member and operation filters belong to the parent and go into `useLedger`, while the direction
 * is applied here to the entries already loaded. `LedgerEnd` sits below the rows and, when nothing
 * is loading, failed or complete, mounts a marker that requests the next page. If a direction
 * leaves few rows, the marker stays near the view and loading goes on until enough rows match or
 * the ledger ends.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { EmptyNotice, LoadFailure, LoadingComponent, Spinner } from '@/design/controls/loading';
import { useNearView } from '@/design/controls/scroll';
import { SegmentedControl } from '@/design/controls/segments';
import { GeneralSelect } from '@/design/controls/select';
import { ContentCard, Toolbar } from '@/design/screen';
import { formatCount } from '@/platform/format-count';
import { getUniqueMemberName } from '../member-name';
import { useOrgContext } from '../store';
import type { LedgerFilter, OrgPointsDetail } from './api';
import { OrgPointsDetailTable } from './OrgPointsDetailTable';
import styles from './points.module.css';
import { useLedger, type Ledger } from './use-ledger';

const DIRECTIONS = [
  { value: 'all', label: '全部' },
  { value: 'income', label: '入账' },
  { value: 'expense', label: '消耗' },
] as const;
type Direction = (typeof DIRECTIONS)[number]['value'];
/**
 * Matched against `Math.sign`, so an entry with a change of 0 belongs to neither direction and
 * appears only under "all".
 */
const SIGNS = { income: 1, expense: -1 } as const;
const ALL = 'all';

interface OrgPointsLedgerProps {
  orgId: number;
  filter: LedgerFilter;
  onFilter: (filter: LedgerFilter) => void;
}

/** The ledger of the organisation's points; loads more while the end is visible. */
export function OrgPointsLedger({ orgId, filter, onFilter }: OrgPointsLedgerProps) {
  const ledger = useLedger(orgId, filter);
  const [direction, setDirection] = useState<Direction>(ALL);
  // Of the changes 500, -35 and 0, "income" keeps 500 and "expense" keeps -35. `LedgerFilter` has
  // no field for the direction, so it cannot be part of the request.
  const rows =
    direction === ALL
      ? ledger.items
      : ledger.items.filter(({ points_change }) => Math.sign(points_change) === SIGNS[direction]);
  // With a direction set, the total would include entries of the other sign, so the matching rows
  // loaded so far are counted. That number can grow with each page.
  const count = direction === ALL ? ledger.total : rows.length;
  return (
    <>
      <OrgPointsDetailToolbar
        direction={direction}
        onDirection={setDirection}
        count={count}
        items={ledger.items}
        filter={filter}
        onFilter={onFilter}
      />
      <ContentCard holdsRows>
        {rows.length ? <OrgPointsDetailTable rows={rows} /> : null}
        <LedgerEnd ledger={ledger} shown={rows.length} />
      </ContentCard>
    </>
  );
}

interface OrgPointsDetailToolbarProps extends Omit<OrgPointsLedgerProps, 'orgId'> {
  direction: Direction;
  onDirection: (direction: Direction) => void;
  count: number | undefined;
  /** The loaded entries, from which the filter options are collected. */
  items: OrgPointsDetail[];
}
function OrgPointsDetailToolbar(props: OrgPointsDetailToolbarProps) {
  const { direction, onDirection, count, items, filter, onFilter } = props;
  const members = useOrgContext((state) => state.members);
  // The options of the filter: all operations that were loaded since the page was opened. While a filter is set, the
  // loaded entries contain only one of them.
  const [operations, setOperations] = useState<ReadonlyMap<string, string>>(new Map());
  // Types are compared as text, so 7 and "7" are one option. An entry without an operation type is
  // skipped, although its key would read "undefined".
  const newOperations = items.flatMap(({ operation_type }) => {
    const type = String(operation_type?.biz_type);
    return operation_type && !operations.has(type) ? [[type, operation_type.title || '--'] as const] : [];
  });
  // Sets state during rendering, which makes React render this component again at once. The length
  // check ends this: the second pass finds the types already known. Two new entries of the same
  // type give two pairs but one map entry, with the later title.
  if (newOperations.length) setOperations(new Map([...operations, ...newOperations]));
  // Builds the picker for one filter field. Choosing "all" stores `undefined` for that field, and
  // the spread keeps the other field as it was.
  const picker = (
    field: keyof LedgerFilter,
    placeholder: string,
    options: { value: string; label: string }[],
  ) => (
    <div className={styles.picker}>
      <GeneralSelect
        name={placeholder}
        placeholder={placeholder}
        value={filter[field]}
        isSet={filter[field] !== undefined}
        options={[{ value: ALL, label: '全部' }, ...options]}
        onChange={(value) => onFilter({ ...filter, [field]: value === ALL ? undefined : value })}
        minListWidth={240}
      />
    </div>
  );
  return (
    <Toolbar end={count === undefined ? null : `共 ${formatCount(count)} 条`}>
      <SegmentedControl label="收支" segments={DIRECTIONS} value={direction} onChange={onDirection} />
      <i className={styles.divider} />
      {picker(
        'user_id',
        '筛选成员',
        members.map((member) => ({
          value: member.user_id,
          label: member.nickname?.trim()
            ? getUniqueMemberName(member, members)
            : member.email?.trim() || member.user_id,
        })),
      )}
      {picker(
        'biz_type',
        '筛选操作类型',
        [...operations].map(([value, label]) => ({ value, label })),
      )}
    </Toolbar>
  );
}

/** Below the last row: a loading or error state, or the end of the ledger. */
function LedgerEnd({ ledger, shown }: { ledger: Ledger; shown: number }) {
  // The order of the checks matters. A failure comes first so that the retry button wins over the
  // other states, and the empty notice needs a complete ledger, since `shown` can be 0 while
  // matching entries are still on later pages. With rows above, each state takes its small form;
  // without rows, the one that fills the card.
  const { failure, retry, isComplete, isLoading, page, loadNext } = ledger;
  if (failure)
    return <LoadFailure fills={!shown} text={`${shown ? '更多' : ''}积分明细加载失败`} onRetry={retry} />;
  if (isComplete)
    return shown ? <p className={styles.end}>已加载全部记录</p> : <EmptyNotice text="暂无积分明细" />;
  if (isLoading)
    return shown ? (
      <p className={styles.end}>
        <Spinner size={16} />
      </p>
    ) : (
      <LoadingComponent isModal={false} />
    );
  // A new key for each page mounts a new marker. The effect inside reacts only to a change of
  // `isNear`, so a marker that stayed in view would otherwise ask for one page and then stop.
  return <LoadMoreTrigger key={page} onVisible={loadNext} />;
}

function LoadMoreTrigger({ onVisible }: { onVisible: () => void }) {
  const marker = useRef<HTMLParagraphElement>(null);
  const isNear = useNearView(marker);
  // Calls the `onVisible` of the latest render without making it a dependency, so a new function
  // identity alone does not trigger another load.
  const notify = useEffectEvent(onVisible);
  useEffect(() => {
    if (isNear) notify();
  }, [isNear]);
  return <p ref={marker} className={styles.end} />;
}
