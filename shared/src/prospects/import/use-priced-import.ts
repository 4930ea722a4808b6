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
  | { at: 'choice'; problem?: string }
  | { at: 'pricing' }
  | { at: 'question'; fee: ProspectImportFee };

interface ImportOptions {
  rows: ImportRows;
  isCommitting: boolean;
  onImported: (result: ProspectImportCommitResult) => void;
}

/** From the ticks to the import: its price is read, then stands as a question. */
export function usePricedImport(
  selected: ReadonlySet<number>,
  { rows: { jobId, companies }, isCommitting, onImported }: ImportOptions,
) {
  const credit = useCreditStore();
  const [step, setStep] = useState<Step>({ at: 'choice' });
  /** Names one import: tried again with the same choice, it is the same one, and nothing is charged twice. */
  const batch = useRef<{ of: ReadonlySet<number>; id: string } | null>(null);
  const latest = useLatest(selected);
  const companiesOf = (ticked: ReadonlySet<number>) => companies.filter((_, index) => ticked.has(index));

  const summaryOf = (preview: ProspectImportCommitPreview, count: number) => {
    const { account, quotaEnabled } = credit.getState();
    return importFeeSummary(preview, count, !quotaEnabled && isUnlimited(account));
  };
  const ask = async (ticked: ReadonlySet<number>): Promise<void> => {
    setStep({ at: 'pricing' });
    const answer = await previewProspectCompanyImportCommit(jobId, companiesOf(ticked));
    // What is ticked by now has another price, and is what would be imported.
    const now = latest.current;
    if (now !== ticked && now.size) return ask(now);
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
    if (batch.current?.of !== selected) batch.current = { of: selected, id: randomUuid() };
    const answer = await commitProspectCompanyImport(companiesOf(selected), jobId, batch.current.id);
    setStep({ at: 'choice' });
    // After a refusal, too: the balance was another one than shown, or only the answer was lost.
    emitCrossPlatformEvent('credit_done');
    if (answer.error === undefined) return onImported(answer.data);
    // Whoever leaves now finds what has arrived all the same.
    if (isResponseLost(answer)) emitCrossPlatformEvent('customer:refreshCompanies');
    setStep({ at: 'choice', problem: refusalText(answer, '导入失败，请稍后重试') });
  };

  return { step, askForFee: () => ask(selected), close: () => setStep({ at: 'choice' }), commit };
}
