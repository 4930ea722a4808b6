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
import { companiesById } from '../store/company-lists';
import { useCustomerContext, useCustomerStore } from '../store/store';
import { useMemberIds } from './use-member-ids';
import { usePickerQuery } from './use-picker-query';

const POOL_PICKER_HIDDEN_NOTE = '已加入触达池的潜客不显示';
export const canJoin = (company: ProspectCompany): boolean => gateOfCompany(company).status === 'ok';
const selectionBlockReason = ({ key_contact, email_addresses }: ProspectCompany) =>
  poolEmailSelectionBlock(key_contact, email_addresses);

/** Selection of companies for an assistant's pool: who can join, why others cannot, and the request. */
export function usePoolPick(companies: readonly ProspectCompany[], agentId: number | null) {
  const store = useCustomerStore();
  const joinPool = useJoinPool();
  const currentUserId = useAuthContext(({ authData }) => authData?.userId ?? null);
  const agent = useOutreachContext(({ agents }) => agents.find(({ id }) => id === agentId));
  // A colleague's assistant, which an administrator can operate, works on the colleague's companies.
  const owner = agent?.user_id || currentUserId;
  const pool = useMemberIds({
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

  /** Returns undefined if no selected company can join. */
  const join = async (): Promise<OutreachEnrollResult | undefined> => {
    if (!agentId || isJoining) return undefined;
    const { selectedCompanyIds, companies: listed } = store.getState();
    const ids = selectedCompanyIds.filter((id) => {
      const company = companiesById(companies).get(id) ?? companiesById(listed).get(id);
      return company && canJoin(company);
    });
    if (!ids.length) {
      showGlobalToast(gateHint ?? '请选择要加入的潜客', 'error');
      return undefined;
    }
    setJoining(true);
    return joinPool({ id: agentId, name: agent?.name }, ids).finally(() => setJoining(false));
  };
  const confirmText = ({ showsCount }: { showsCount: boolean }) =>
    isJoining
      ? '加入并启动中...'
      : `确认加入并启动${showsCount && selectedCount > 0 ? `（${selectedCount}）` : ''}`;

  return {
    isLoading: pool.isLoading,
    isJoining,
    selectedCount,
    pickable,
    /** Number of the user's companies that are already in a pool. */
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
