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

/** From the ticks to the import: its price is read, then stands as a question. */
type Step =
  | { at: 'choice'; problem?: string }
  | { at: 'pricing' }
  | { at: 'question'; fee: ProspectImportFee };

/** Ticks companies, asks what they cost, and imports them. */
function Choice({ rows, isCommitting, run, onUploadAgain, onImported }: PreviewStageProps) {
  const { jobId, companies } = rows;
  const credit = useCreditStore();
  const everybody = useMemo(() => selectableIndexes(companies, [...companies.keys()]), [companies]);
  const [selected, setSelected] = useState<ReadonlySet<number>>(() => new Set(everybody));
  const [query, setQuery] = useState('');
  const [expanded, setExpanded] = useState<number | null>(null);
  const [step, setStep] = useState<Step>({ at: 'choice' });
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
    setStep({ at: 'pricing' });
    const answer = await previewProspectCompanyImportCommit(jobId, companiesOf(ticked));
    // What is ticked by now has another price, and is what would be imported.
    const now = latest.current;
    if (now !== ticked && now.size) return askForFee(now);
    if (!now.size) return setStep({ at: 'choice' });
    if (answer.error === undefined) setStep({ at: 'question', fee: summaryOf(answer.data, ticked.size) });
    else setStep({ at: 'choice', problem: refusalText(answer, '这次没能核对导入结果，请重试') });
  };
  // Points may be bought on the phone while the question stands open.
  const balance = useCreditContext((state) => `${state.credit} ${state.remainingQuota}`);
  const askAgain = useEffectEvent(async () => {
    if (step.at !== 'question' || isCommitting) return;
    const answer = await previewProspectCompanyImportCommit(jobId, companiesOf(selected));
    // Closed meanwhile, the question may have come back about others.
    if (answer.error !== undefined || latest.current !== selected) return;
    const fee = summaryOf(answer.data, selected.size);
    setStep((now) => (now.at === 'question' ? { ...now, fee } : now));
  });
  useEffect(() => void askAgain(), [balance]);
  const commit = async () => {
    batchId.current ??= randomUuid();
    const answer = await commitProspectCompanyImport(companiesOf(selected), jobId, batchId.current);
    setStep({ at: 'choice' });
    // After a refusal, too: the balance was another one than shown, or only the answer was lost.
    emitCrossPlatformEvent('credit_done');
    if (answer.error === undefined) return onImported(answer.data);
    // Whoever leaves now finds what has arrived all the same.
    if (isAnswerLost(answer)) emitCrossPlatformEvent('customer:refreshCompanies');
    setStep({ at: 'choice', problem: refusalText(answer, '导入失败，请稍后重试') });
  };

  const isBusy = isCommitting || step.at === 'pricing';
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
      <Problem text={step.at === 'choice' ? step.problem : undefined} />
      <footer className={styles.foot}>
        <p className={styles.hint}>
          提交前先核对新增与扣费，确认后才写入潜客列表；不创建对话卡片，也不会自动加入公海分组。
        </p>
        <Button tone="primary" disabled={!selected.size || isBusy} onClick={() => void askForFee(selected)}>
          {isBusy ? <Spinner size={14} /> : null}
          导入 {selected.size} 条潜客
        </Button>
      </footer>
      {step.at === 'question' ? (
        <FeeDialog
          fee={step.fee}
          isBusy={isCommitting}
          onConfirm={() => void run(commit)}
          onClose={() => setStep({ at: 'choice' })}
        />
      ) : null}
    </>
  );
}
