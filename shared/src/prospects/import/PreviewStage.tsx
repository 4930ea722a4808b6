import { ChevronLeft, FileSpreadsheet } from 'lucide-react';
import { useCallback, useDeferredValue, useMemo, useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { Spinner } from '@/design/controls/loading';
import type { ProspectImportCommitResult } from '../data/import-job';
import { FeeDialog } from './FeeDialog';
import styles from './import.module.css';
import type { ImportRows } from './jobs';
import { Problem } from './Problem';
import { ProspectImportPreviewList } from './ProspectImportPreviewList';
import {
  areAllSelected,
  filterProspectImportCompanies,
  importProcessedCount,
  selectableIndexes,
  toggleAll,
  toggleOne,
} from './rows';
import { usePricedImport } from './use-priced-import';

interface PreviewStageProps {
  rows: ImportRows;
  isCommitting: boolean;
  /** Whether the user is asked if he wants to leave. */
  isLeaving: boolean;
  /** Runs exclusively; the dialog is busy meanwhile. */
  run: (work: () => Promise<void>) => Promise<void>;
  onUploadAgain: () => void;
  onImported: (result: ProspectImportCommitResult) => void;
}

export const PreviewStage = (props: PreviewStageProps) =>
  props.rows.companies.length ? (
    <CompanySelection {...props} />
  ) : (
    <div className={styles.middle}>
      <FileSpreadsheet size={40} strokeWidth={1.2} aria-hidden />
      <strong>未识别到可导入的公司</strong>
      <p>请检查表头是否包含公司名称，或调整文件内容后重新上传。</p>
      <Button tone="primary" onClick={props.onUploadAgain}>
        重新上传
      </Button>
    </div>
  );

/** Selects companies, shows their price and imports them. */
function CompanySelection(props: PreviewStageProps) {
  const { rows, isCommitting, isLeaving, run, onUploadAgain, onImported } = props;
  const { companies } = rows;
  const allIndexes = useMemo(() => selectableIndexes(companies, [...companies.keys()]), [companies]);
  const [selected, setSelected] = useState<ReadonlySet<number>>(() => new Set(allIndexes));
  const [query, setQuery] = useState('');
  const [expanded, setExpanded] = useState<number | null>(null);

  const appliedQuery = useDeferredValue(query);
  const shown = useMemo(
    () => filterProspectImportCompanies(companies, appliedQuery),
    [companies, appliedQuery],
  );
  const selectable = useMemo(() => selectableIndexes(companies, shown), [companies, shown]);
  const processed = useMemo(() => importProcessedCount(companies), [companies]);

  const toggleSelected = useCallback(
    (index: number) => setSelected((current) => toggleOne(index, current)),
    [],
  );
  const toggleExpanded = useCallback(
    (index: number) => setExpanded((current) => (current === index ? null : index)),
    [],
  );
  const { step, requestFee, close, commit } = usePricedImport(selected, { rows, isCommitting, onImported });

  const isBusy = isCommitting || step.name === 'pricing';
  return (
    <>
      <div className={styles.bar}>
        <div>
          <strong>识别到 {companies.length} 家公司</strong>
          <p className={styles.hint}>
            {processed > 0 ? `已处理 ${processed} / 共 ${companies.length} · ` : ''}已选 {selected.size} 家
          </p>
        </div>
        <Button
          tone="quiet"
          size="small"
          disabled={!shown.length}
          onClick={() => setSelected((current) => toggleAll(selectable, current))}
        >
          {areAllSelected(selectable, selected) ? '取消全选' : '全选'}
        </Button>
        <Button tone="quiet" size="small" Icon={ChevronLeft} disabled={isCommitting} onClick={onUploadAgain}>
          重新上传
        </Button>
      </div>
      <p className={styles.banner}>
        结果由 AI
        自动识别，请核对公司名称与域名。导入时按域名或公司名自动去重，已有公司只补空字段，不覆盖已有内容。
      </p>
      <GeneralSearchInput
        value={query}
        onChangeText={setQuery}
        placeholder="搜索公司名、域名、行业、地址或国家..."
      />
      <ProspectImportPreviewList
        companies={companies}
        sourceIndexes={shown}
        selectedIndexes={selected}
        expandedIndex={expanded}
        onToggleSelected={toggleSelected}
        onToggleExpanded={toggleExpanded}
      />
      <Problem text={step.name === 'selection' ? step.problem : undefined} />
      <footer className={styles.foot}>
        <p className={styles.hint}>
          提交前先核对新增与扣费，确认后才写入潜客列表；不创建对话卡片，也不会自动加入公海分组。
        </p>
        <Button tone="primary" disabled={!selected.size || isBusy} onClick={() => void requestFee()}>
          {isBusy ? <Spinner size={14} /> : null}
          导入 {selected.size} 条潜客
        </Button>
      </footer>
      {step.name === 'confirmation' && !isLeaving ? (
        <FeeDialog fee={step.fee} isBusy={isCommitting} onConfirm={() => void run(commit)} onClose={close} />
      ) : null}
    </>
  );
}
