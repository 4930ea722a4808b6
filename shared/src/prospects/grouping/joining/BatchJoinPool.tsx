import { Bot } from 'lucide-react';
import { useMemo, useState } from 'react';
import { loadedData } from '@/core/reading';
import { gateOfCompany, poolEmailGateHint, summarizePoolEmailGate } from '../../rules/pool-gate';
import { companiesById } from '../../store/company-lists';
import { useCustomerContext } from '../../store/store';
import { useCompanies } from '../../store/use-company';
import { BatchJoinDialog } from './BatchJoinDialog';
import styles from '../dialogs.module.css';
import type { BatchCompanyAddToGroupModalProps } from '../props';
import { CreateAssistantButton } from './CreateAssistantButton';
import { useJoinPool } from './use-join-pool';
import { useOutreachPoolsWithNotice } from '../use-outreach-pools';

/**
 * Determines which companies can join a pool, and why others cannot. The service checks companies that are in no
 * list.
 */
function usePoolGate(companyIds: readonly number[]) {
  const companies = useCompanies();
  const cardCompanies = useCustomerContext((state) => state.chatCardCompanies);
  return useMemo(() => {
    const gates = companyIds.map((id) => {
      const company = companiesById(cardCompanies).get(id) ?? companiesById(companies).get(id);
      return company ? gateOfCompany(company) : ({ status: 'ok' } as const);
    });
    return {
      eligible: companyIds.filter((_, index) => gates[index]?.status === 'ok'),
      hint: poolEmailGateHint(summarizePoolEmailGate(gates)),
    };
  }, [companyIds, companies, cardCompanies]);
}

type BatchJoinPoolProps = Pick<
  BatchCompanyAddToGroupModalProps,
  'companyIds' | 'onClose' | 'onOutreachPoolSuccess'
>;

/** Adds several companies to an assistant's pool. */
export function BatchJoinPool({ companyIds, onClose, onOutreachPoolSuccess }: BatchJoinPoolProps) {
  const pools = useOutreachPoolsWithNotice();
  const joinPool = useJoinPool();
  const { eligible, hint } = usePoolGate(companyIds);
  const [chosenId, setChosenId] = useState<number | null>(null);
  const [isBusy, setBusy] = useState(false);
  /** Started companies and their pools. After a partial failure, the next press only retries the rest, perhaps in another pool. */
  const [started, setStarted] = useState<ReadonlyMap<number, number>>(new Map());
  const chosen = loadedData(pools)?.find(({ id }) => id === chosenId);

  const join = async () => {
    if (!chosen || !eligible.length || isBusy) return;
    setBusy(true);
    const remaining = eligible.filter((id) => !started.has(id));
    const { isAnyStarted, startedCompanyIds, failedCompanyIds } = await joinPool(chosen, remaining, hint);
    setBusy(false);
    const current = new Map([...started, ...startedCompanyIds.map((id) => [id, chosen.id] as const)]);
    setStarted(current);
    if (!isAnyStarted || failedCompanyIds.length) return;
    const joined = eligible.filter((id) => current.get(id) === chosen.id);
    onOutreachPoolSuccess?.(chosen, joined.length, joined);
    onClose();
  };
  return (
    <BatchJoinDialog
      title="批量加入触达池"
      hint={`已选择 ${companyIds.length} 家公司；${chosen ? '' : '请选择目标触达池。'}已在其他触达池中的公司需先移出。`}
      name="智能触达池"
      Icon={Bot}
      targets={pools}
      emptyText="暂无可加入的触达池"
      emptyAction={<CreateAssistantButton companyIds={eligible} onClose={onClose} />}
      note={hint ? <p className={styles.poolHint}>{hint}</p> : null}
      chosen={chosen}
      onChoose={({ id }) => setChosenId(id)}
      isBlocked={!eligible.length}
      isBusy={isBusy}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
