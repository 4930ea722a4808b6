import { useVirtualizer } from '@tanstack/react-virtual';
import { ChevronRight } from 'lucide-react';
import { memo, useCallback, useLayoutEffect, useRef, type Ref } from 'react';
import { Checkbox } from '@/design/controls/checkbox';
import { RowList } from '@/design/screen';
import type { ProspectImportCompany } from '../data/import-job';
import styles from './preview.module.css';
import { PreviewDetails } from './PreviewDetails';
import {
  getProspectImportCompanyDomain,
  getProspectImportCompanyMeta,
  getProspectImportContactCount,
  importRowBadgeLabel,
  importRowState,
  valueOrDash,
} from './rows';

const ROW_HEIGHT = 65;
/** Rows rendered before the height of the list is known. */
const INITIAL_COUNT = 12;

interface ProspectImportPreviewListProps {
  /** All companies of the upload. */
  companies: readonly ProspectImportCompany[];
  /** Indexes of the visible ones. */
  sourceIndexes: readonly number[];
  selectedIndexes: ReadonlySet<number>;
  expandedIndex: number | null;
  /** Must be stable, so that a press renders one row. */
  onToggleSelected: (index: number) => void;
  onToggleExpanded: (index: number) => void;
}

/** The virtualized list of companies found in the files. */
export function ProspectImportPreviewList(props: ProspectImportPreviewListProps) {
  const { companies, sourceIndexes, selectedIndexes, expandedIndex } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const virtual = useVirtualizer({
    count: sourceIndexes.length,
    getScrollElement: () => scroller.current,
    // Stable: a new function would recompute the layout of all rows.
    getItemKey: useCallback((position: number) => sourceIndexes[position] ?? position, [sourceIndexes]),
    estimateSize: () => ROW_HEIGHT,
    overscan: 12,
  });
  // New search results start at the top.
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [sourceIndexes]);
  const virtualItems = virtual.getVirtualItems();
  const [first, last] = [virtualItems[0], virtualItems.at(-1)];
  const from = first?.index ?? 0;
  const shown = sourceIndexes.slice(from, last ? last.index + 1 : INITIAL_COUNT);
  return (
    <div ref={scroller} className={styles.list}>
      {sourceIndexes.length ? null : <p className={styles.none}>当前搜索条件下没有匹配的公司</p>}
      <RowList label="识别到的公司">
        <li aria-hidden style={{ height: first?.start ?? 0 }} />
        {shown.map((index, offset) => (
          <PreviewRow
            key={index}
            ref={virtual.measureElement}
            position={from + offset}
            index={index}
            company={companies[index] ?? {}}
            isSelected={selectedIndexes.has(index)}
            isExpanded={expandedIndex === index}
            onToggleSelected={props.onToggleSelected}
            onToggleExpanded={props.onToggleExpanded}
          />
        ))}
        <li aria-hidden style={{ height: last ? virtual.getTotalSize() - last.end : 0 }} />
      </RowList>
    </div>
  );
}

interface PreviewRowProps extends Pick<
  ProspectImportPreviewListProps,
  'onToggleSelected' | 'onToggleExpanded'
> {
  ref: Ref<HTMLLIElement>;
  /** Position among the visible rows. */
  position: number;
  index: number;
  company: ProspectImportCompany;
  isSelected: boolean;
  isExpanded: boolean;
}

const PreviewRow = memo(function PreviewRow(props: PreviewRowProps) {
  const { ref, position, index, company, isSelected, isExpanded, onToggleSelected, onToggleExpanded } = props;
  const name = valueOrDash(company.display_name);
  const state = importRowState(company);
  const badge = importRowBadgeLabel(state);
  return (
    <li ref={ref} data-index={position} className={styles.row}>
      {badge ? (
        <span className={styles.badge} data-testid={`prospect-import-row-${state}`}>
          {badge}
        </span>
      ) : (
        <Checkbox
          hidesLabel
          className={styles.tick}
          label={`选择 ${name}`}
          checked={isSelected}
          onChange={() => onToggleSelected(index)}
        />
      )}
      <button
        type="button"
        className={styles.open}
        aria-label={`展开 ${name} 的导入预览`}
        aria-expanded={isExpanded}
        onClick={() => onToggleExpanded(index)}
      >
        <span>
          <strong>{name}</strong>
          <small>{getProspectImportCompanyMeta(company)}</small>
        </span>
        <span>
          <small>域名 / 官网</small>
          <span>{getProspectImportCompanyDomain(company)}</span>
        </span>
        <span>
          <small>关键联系人</small>
          <span>{getProspectImportContactCount(company) || '-'}</span>
        </span>
        <ChevronRight size={16} aria-hidden />
      </button>
      {isExpanded ? <PreviewDetails company={company} /> : null}
    </li>
  );
});
