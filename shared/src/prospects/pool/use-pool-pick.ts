import { useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { loadAllPoolCompanyIds } from '@/outreach/calls/pool';
import type { OutreachEnrollResult } from '@/outreach/enrolment/types';
import { useOutreachContext } from '@/outreach/store';
import type { ProspectCompany } from '../data/company';
import { useJoinPool } from '../grouping/joining/use-join-pool';
import {
  pickPoolPickableCompanies,
  pooledHiddenHint,
  summarizeHiddenPooled,
  type PoolPickContext,
} from '../rules/pickable';
import {
  gateOfCompany,
  poolEmailGateHint,
  poolEmailSelectionBlock,
  summarizePoolEmailGate,
} from '../rules/pool-gate';
import { companiesById } from '../store/by-id';
import { useCustomerContext, useCustomerStore } from '../store/store';
import { useIdsInside } from './use-ids-inside';
import { usePickerQuery } from './use-picker-query';

const POOL_PICKER_HIDDEN_NOTE = '已加入触达池的潜客不显示';
export const mayJoin = (company: ProspectCompany): boolean => gateOfCompany(company).status === 'ok';
const selectionBlockReason = ({ key_contact, email_addresses }: ProspectCompany) =>
  poolEmailSelectionBlock(key_contact, email_addresses);

/** Picking among companies for an assistant's pool: who may join, why others may not, and the joining itself. */
export function usePoolPick(companies: readonly ProspectCompany[], agentId: number | null) {
  const store = useCustomerStore();
  const joinPool = useJoinPool();
  const currentUserId = useAuthContext(({ authData }) => authData?.userId ?? null);
  const agent = useOutreachContext(({ agents }) => agents.find(({ id }) => id === agentId));
  // An administrator operates a colleague's assistant, which works on the colleague's companies.
  const owner = agent?.user_id || currentUserId;
  const pool = useIdsInside({
    kind: 'outreach-pool-ids',
    id: agentId,
    read: loadAllPoolCompanyIds,
    failed: '加载触达池失败',
    warning: '已在触达池的潜客可能重复出现',
  });
  const selectedCount = useCustomerContext((state) => state.selectedCompanyIds.length);
  const [isJoining, setJoining] = useState(false);

  const context = useMemo<PoolPickContext>(
    () => ({ currentUserId: owner, targetAgentId: agentId, ownPoolCompanyIds: pool.ids }),
    [owner, agentId, pool.ids],
  );
  const pickable = useMemo(() => pickPoolPickableCompanies(companies, context), [companies, context]);
  const hidden = useMemo(() => summarizeHiddenPooled(companies, context), [companies, context]);
  const query = usePickerQuery(pickable);
  const shown = query.companies;
  const gate = useMemo(() => summarizePoolEmailGate(shown.map(gateOfCompany)), [shown]);
  const gateHint = poolEmailGateHint(gate);

  /** Nothing: there was nobody to join. */
  const join = async (): Promise<OutreachEnrollResult | undefined> => {
    if (!agentId || isJoining) return undefined;
    const { selectedCompanyIds, companies: listed } = store.getState();
    const ids = selectedCompanyIds.filter((id) => {
      const company = companiesById(companies).get(id) ?? companiesById(listed).get(id);
      return company && mayJoin(company);
    });
    if (!ids.length) {
      showGlobalToast(gateHint ?? '请选择要加入的潜客', 'error');
      return undefined;
    }
    setJoining(true);
    return joinPool({ id: agentId, name: agent?.name }, ids).finally(() => setJoining(false));
  };
  const confirmText = (isReady: boolean) =>
    isJoining
      ? '加入并启动中...'
      : `确认加入并启动${isReady && selectedCount > 0 ? `（${selectedCount}）` : ''}`;

  return {
    isLoading: pool.isLoading,
    isJoining,
    selectedCount,
    pickable,
    /** So many of the user's own are in a pool already. */
    hiddenCount: hidden.ownPool + hidden.otherPool,
    notes: [
      `可加入 ${shown.length - gate.noKeyContact - gate.noKeyContactEmail} 家 · ${POOL_PICKER_HIDDEN_NOTE}`,
      pooledHiddenHint(hidden),
      gateHint,
    ],
    list: { ...query, selectionBlockReason },
    confirmText,
    join,
  };
}
