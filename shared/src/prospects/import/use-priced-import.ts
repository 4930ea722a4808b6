import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isResponseLost } from '@/core/http/lost-response';
import { randomUuid } from '@/core/random-id';
import { isUnlimited } from '@/credit/member-type';
import { useCreditContext, useCreditStore } from '@/credit/store';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useLatest } from '@/platform/use-latest';
import { commitProspectCompanyImport, previewProspectCompanyImportCommit } from '../data/calls/import';
import type { ProspectImportCommitPreview, ProspectImportCommitResult } from '../data/import-job';
import { importFeeSummary, type ProspectImportFee } from './fee';
import type { ImportRows } from './jobs';
import { refusalText } from './refusal-text';

type Step =
  | { name: 'selection'; problem?: string }
  | { name: 'pricing' }
  | { name: 'confirmation'; fee: ProspectImportFee };

interface ImportOptions {
  rows: ImportRows;
  isCommitting: boolean;
  onImported: (result: ProspectImportCommitResult) => void;
}

/** Loads the price of the selection, asks for confirmation and imports it. */
export function usePricedImport(
  selected: ReadonlySet<number>,
  { rows: { jobId, companies }, isCommitting, onImported }: ImportOptions,
) {
  const credit = useCreditStore();
  const [step, setStep] = useState<Step>({ name: 'selection' });
  /**
   * The id of the last import, and the selection it was created for. A retry with the same selection uses the same id,
   * so that nothing is charged twice.
   */
  const batch = useRef<{ of: ReadonlySet<number>; id: string } | null>(null);
  const latest = useLatest(selected);
  const companiesOf = (chosen: ReadonlySet<number>) => companies.filter((_, index) => chosen.has(index));

  const summaryOf = (preview: ProspectImportCommitPreview, count: number) => {
    const { account, quotaEnabled } = credit.getState();
    return importFeeSummary(preview, count, !quotaEnabled && isUnlimited(account));
  };
  const loadFee = async (chosen: ReadonlySet<number>): Promise<void> => {
    setStep({ name: 'pricing' });
    const response = await previewProspectCompanyImportCommit(jobId, companiesOf(chosen));
    // The selection may have changed while its price was loading.
    const current = latest.current;
    if (!current.size) return setStep({ name: 'selection' });
    if (current !== chosen) return loadFee(current);
    if (response.error === undefined)
      setStep({ name: 'confirmation', fee: summaryOf(response.data, chosen.size) });
    else setStep({ name: 'selection', problem: refusalText(response, '这次没能核对导入结果，请重试') });
  };
  // Points may be bought on the phone while the confirmation is open.
  const balance = useCreditContext((state) => `${state.credit} ${state.remainingQuota}`);
  const refreshFee = useEffectEvent(async () => {
    if (step.name !== 'confirmation' || isCommitting) return;
    const response = await previewProspectCompanyImportCommit(jobId, companiesOf(selected));
    // The selection may have changed meanwhile.
    if (response.error !== undefined || latest.current !== selected) return;
    const fee = summaryOf(response.data, selected.size);
    setStep((current) => (current.name === 'confirmation' ? { ...current, fee } : current));
  });
  useEffect(() => void refreshFee(), [balance]);
  const commit = async () => {
    if (batch.current?.of !== selected) batch.current = { of: selected, id: randomUuid() };
    const response = await commitProspectCompanyImport(companiesOf(selected), jobId, batch.current.id);
    setStep({ name: 'selection' });
    // Also after a refusal: the displayed balance was outdated, or only the response was lost.
    emitCrossPlatformEvent('credit_done');
    if (response.error === undefined) return onImported(response.data);
    // Shows companies that were imported despite the lost response.
    if (isResponseLost(response)) emitCrossPlatformEvent('customer:refreshCompanies');
    setStep({ name: 'selection', problem: refusalText(response, '导入失败，请稍后重试') });
  };

  return { step, requestFee: () => loadFee(selected), close: () => setStep({ name: 'selection' }), commit };
}
