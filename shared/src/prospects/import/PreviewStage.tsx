import { ChevronLeft, FileSpreadsheet } from 'lucide-react';
import { useCallback, useDeferredValue, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { isAnswerLost } from '@/core/http/lost-answer';
import { randomUuid } from '@/core/random-id';
import { isUnlimited } from '@/credit/member-type';
import { useCreditContext, useCreditStore } from '@/credit/store';
import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { Spinner } from '@/design/controls/loading';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useLatest } from '@/platform/use-latest';
import { commitProspectCompanyImport, previewProspectCompanyImportCommit } from '../data/calls/import';
import type { ProspectImportCommitPreview, ProspectImportCommitResult } from '../data/import-job';
import { importFeeSummary, type ProspectImportFee } from './fee';
import { FeeDialog } from './FeeDialog';
import { refusalText } from './refusal-text';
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

interface PreviewStageProps {
  rows: ImportRows;
  isCommitting: boolean;
  /** Does the work while nothing else can be done. */
  run: (work: () => Promise<void>) => Promise<void>;
  onUploadAgain: () => void;
  onImported: (result: ProspectImportCommitResult) => void;
}

export const PreviewStage = (props: PreviewStageProps) =>
  props.rows.companies.length ? (
    <Choice {...props} />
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

/** Ticks companies, asks what they cost, and imports them. */
function Choice({ rows, isCommitting, run, onUploadAgain, onImported }: PreviewStageProps) {
  const { jobId, companies } = rows;
  const credit = useCreditStore();
  const everybody = useMemo(() => selectableIndexes(companies, [...companies.keys()]), [companies]);
  const [selected, setSelected] = useState<ReadonlySet<number>>(() => new Set(everybody));
  const [query, setQuery] = useState('');
  const [expanded, setExpanded] = useState<number | null>(null);
  const [message, setMessage] = useState<string>();
  const [isAsking, setAsking] = useState(false);
  const [fee, setFee] = useState<ProspectImportFee | null>(null);
  /** Names one import: tried again with the same choice, it is the same one, and nothing is charged twice. */
  const batchId = useRef<string | null>(null);

  const wanted = useDeferredValue(query);
  const shown = useMemo(() => filterProspectImportCompanies(companies, wanted), [companies, wanted]);
  const selectable = useMemo(() => selectableIndexes(companies, shown), [companies, shown]);
  const processed = useMemo(() => importProcessedCount(companies), [companies]);

  const choose = useCallback((change: (known: ReadonlySet<number>) => ReadonlySet<number>) => {
    batchId.current = null;
    setSelected(change);
  }, []);
  const toggleSelected = useCallback((index: number) => choose((known) => toggleOne(index, known)), [choose]);
  const toggleExpanded = useCallback(
    (index: number) => setExpanded((known) => (known === index ? null : index)),
    [],
  );
  const latest = useLatest(selected);
  const companiesOf = (ticked: ReadonlySet<number>) => companies.filter((_, index) => ticked.has(index));

  const summaryOf = (preview: ProspectImportCommitPreview, count: number) => {
    const { account, quotaEnabled } = credit.getState();
    return importFeeSummary(preview, count, !quotaEnabled && isUnlimited(account));
  };
  const askForFee = async (ticked: ReadonlySet<number>): Promise<void> => {
    setAsking(true);
    setMessage(undefined);
    const answer = await previewProspectCompanyImportCommit(jobId, companiesOf(ticked));
    // What is ticked by now has another price, and is what would be imported.
    const now = latest.current;
    if (now !== ticked && now.size) return askForFee(now);
    setAsking(false);
    if (!now.size) return;
    if (answer.error === undefined) setFee(summaryOf(answer.data, ticked.size));
    else setMessage(refusalText(answer, '这次没能核对导入结果，请重试'));
  };
  // Points may be bought on the phone while the question stands open.
  const balance = useCreditContext((state) => `${state.credit} ${state.remainingQuota}`);
  const askAgain = useEffectEvent(async () => {
    if (!fee || isCommitting) return;
    const answer = await previewProspectCompanyImportCommit(jobId, companiesOf(selected));
    if (answer.error === undefined) setFee((open) => open && summaryOf(answer.data, selected.size));
  });
  useEffect(() => void askAgain(), [balance]);
  const commit = async () => {
    batchId.current ??= randomUuid();
    setMessage(undefined);
    const answer = await commitProspectCompanyImport(companiesOf(selected), jobId, batchId.current);
    setFee(null);
    // After a refusal, too: the balance was another one than shown, or only the answer was lost.
    emitCrossPlatformEvent('credit_done');
    if (answer.error === undefined) return onImported(answer.data);
    // Whoever leaves now finds what has arrived all the same.
    if (isAnswerLost(answer)) emitCrossPlatformEvent('customer:refreshCompanies');
    setMessage(refusalText(answer, '导入失败，请稍后重试'));
  };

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
          onClick={() => choose((known) => toggleAll(selectable, known))}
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
      <Problem text={message} />
      <footer className={styles.foot}>
        <p className={styles.hint}>
          提交前先核对新增与扣费，确认后才写入潜客列表；不创建对话卡片，也不会自动加入公海分组。
        </p>
        <Button
          tone="primary"
          disabled={!selected.size || isCommitting || isAsking}
          onClick={() => void askForFee(selected)}
        >
          {isCommitting || isAsking ? <Spinner size={14} /> : null}
          导入 {selected.size} 条潜客
        </Button>
      </footer>
      {fee ? (
        <FeeDialog
          fee={fee}
          isBusy={isCommitting}
          onConfirm={() => void run(commit)}
          onClose={() => setFee(null)}
        />
      ) : null}
    </>
  );
}
