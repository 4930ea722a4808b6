import { Bot } from 'lucide-react';
import { useMemo, useState } from 'react';
import { gateOfCompany, poolEmailGateHint, summarizePoolEmailGate } from '../../rules/pool-gate';
import { companiesById } from '../../store/by-id';
import { useCustomerContext } from '../../store/store';
import { BatchJoinDialog } from './BatchJoinDialog';
import styles from '../dialogs.module.css';
import type { BatchCompanyAddToGroupModalProps } from '../props';
import { useJoinPool } from './use-join-pool';
import { useOutreachPoolsOfDialog } from '../use-outreach-pools';

/** Who of these may join a pool, and what holds the others back. The service judges those that no list knows. */
function useGate(companyIds: readonly number[]) {
  const companies = useCustomerContext((state) => state.companies);
  const ofCard = useCustomerContext((state) => state.chatCardCompanies);
  return useMemo(() => {
    const gates = companyIds.map((id) => {
      const company = companiesById(ofCard).get(id) ?? companiesById(companies).get(id);
      return company ? gateOfCompany(company) : ({ status: 'ok' } as const);
    });
    return {
      eligible: companyIds.filter((_, at) => gates[at]?.status === 'ok'),
      hint: poolEmailGateHint(summarizePoolEmailGate(gates)),
    };
  }, [companyIds, companies, ofCard]);
}

type BatchJoinPoolProps = Pick<
  BatchCompanyAddToGroupModalProps,
  'companyIds' | 'onClose' | 'onOutreachPoolSuccess'
>;

/** Several companies join an assistant's pool. */
export function BatchJoinPool({ companyIds, onClose, onOutreachPoolSuccess }: BatchJoinPoolProps) {
  const pools = useOutreachPoolsOfDialog();
  const joinPool = useJoinPool();
  const { eligible, hint } = useGate(companyIds);
  const [chosenId, setChosenId] = useState<number | null>(null);
  const [isBusy, setBusy] = useState(false);
  /** The pools of those that have begun: after a part has failed, a second press is about that part. */
  const [begun, setBegun] = useState<ReadonlyMap<number, number>>(new Map());
  const chosen = pools.data?.find(({ id }) => id === chosenId);

  const join = async () => {
    if (!chosen || !eligible.length || isBusy) return;
    setBusy(true);
    const left = eligible.filter((id) => !begun.has(id));
    const { ok, startedCompanyIds, failedCompanyIds } = await joinPool(chosen, left, hint);
    setBusy(false);
    const now = new Map([...begun, ...startedCompanyIds.map((id) => [id, chosen.id] as const)]);
    setBegun(now);
    if (!ok || failedCompanyIds.length) return;
    const joined = eligible.filter((id) => now.get(id) === chosen.id);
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
      note={hint ? <p className={styles.held}>{hint}</p> : null}
      chosen={chosen}
      onChoose={({ id }) => setChosenId(id)}
      isBlocked={!eligible.length}
      isBusy={isBusy}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
