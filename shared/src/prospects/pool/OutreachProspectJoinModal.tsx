import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { useAuthContext } from '@/core/auth';
import { useReading } from '@/core/reading';
import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import { showGlobalToast } from '@/design/theme';
import { loadAllPoolCompanyIds } from '@/outreach/calls/pool';
import { useOutreachContext } from '@/outreach/store';
import type { ProspectCompany } from '../data/company';
import { useJoinPool } from '../grouping/use-join-pool';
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
import { PickerFrame } from './PickerFrame';
import type { OutreachProspectJoinModalProps } from './props';
import { usePickerQuery } from './use-picker-query';

const HIDDEN_NOTE = '已加入触达池的潜客不显示';
const mayJoin = (company: ProspectCompany): boolean => gateOfCompany(company).status === 'ok';
const blockReason = ({ key_contact, email_addresses }: ProspectCompany) =>
  poolEmailSelectionBlock(key_contact, email_addresses);

/** Who is in the assistant's pool, read anew for each opening. A failure is told, and nobody counts as in there. */
function usePoolIds(agentId: number | null) {
  const { data, failure, isLoading } = useReading(
    agentId && agentId > 0 ? ['outreach-pool-ids', agentId] : null,
    () => loadAllPoolCompanyIds(agentId ?? 0),
    { forgets: true },
  );
  useEffect(() => {
    if (!failure) return;
    const { message, silent } = toUserMessage(failure, { fallback: '加载触达池失败' });
    if (!silent) showGlobalToast(`${message}（已在触达池的潜客可能重复出现）`, 'error');
  }, [failure]);
  return { ids: useMemo(() => new Set(data), [data]), isLoading };
}

/** Picks companies for an assistant's pool; all that may join are ticked at first. They are started at once. */
export const OutreachProspectJoinModal = ({ visible, ...props }: OutreachProspectJoinModalProps) =>
  visible ? <JoinDialog {...props} /> : null;

function JoinDialog(props: Omit<OutreachProspectJoinModalProps, 'visible'>) {
  const { agentId, companies, loading = false, hint, onClose, onJoined } = props;
  const store = useCustomerStore();
  const joinPool = useJoinPool();
  const currentUserId = useAuthContext(({ authData }) => authData?.userId ?? null);
  const agentName = useOutreachContext(({ agents }) => agents.find(({ id }) => id === agentId)?.name);
  const pool = usePoolIds(agentId);
  const selectedCount = useCustomerContext((state) => state.selectedCompanyIds.length);
  const [isJoining, setJoining] = useState(false);

  const context = useMemo<PoolPickContext>(
    () => ({ currentUserId, targetAgentId: agentId, ownPoolCompanyIds: pool.ids }),
    [currentUserId, agentId, pool.ids],
  );
  const pickable = useMemo(() => pickPoolPickableCompanies(companies, context), [companies, context]);
  const hidden = useMemo(() => summarizeHiddenPooled(companies, context), [companies, context]);
  const query = usePickerQuery(pickable);
  const shown = query.companies;
  const gate = useMemo(() => summarizePoolEmailGate(shown.map(gateOfCompany)), [shown]);
  const gateHint = poolEmailGateHint(gate);
  const isReady = !loading && !pool.isLoading;

  const tickAll = useEffectEvent(() =>
    store.getState().setSelectedCompanyIds(shown.filter(mayJoin).map(({ id }) => id)),
  );
  useEffect(() => {
    if (isReady) tickAll();
  }, [isReady]);

  const join = async () => {
    if (!agentId) return;
    const { selectedCompanyIds, companies: listed } = store.getState();
    const ids = selectedCompanyIds.filter((id) => {
      const company = companiesById(companies).get(id) ?? companiesById(listed).get(id);
      return company && mayJoin(company);
    });
    if (!ids.length) return showGlobalToast(gateHint ?? '请选择要加入的潜客', 'error');
    setJoining(true);
    const { ok, startedCompanyIds } = await joinPool({ id: agentId, name: agentName }, ids);
    setJoining(false);
    if (!ok) return;
    onJoined?.(startedCompanyIds);
    onClose();
  };

  const count = isReady && selectedCount > 0 ? `（${selectedCount}）` : '';
  const instead = !isReady ? (
    <LoadingComponent isModal={false} displayText="请稍候…" />
  ) : pickable.length ? undefined : (
    <EmptyNotice
      text={hidden.ownPool + hidden.otherPool > 0 ? '这些潜客都已经在触达池里了' : '没有可加入的潜客'}
    />
  );
  return (
    <PickerFrame
      title="加入触达池"
      hint={hint}
      notes={[
        `可加入 ${shown.length - gate.noKeyContact - gate.noKeyContactEmail} 家 · ${HIDDEN_NOTE}`,
        pooledHiddenHint(hidden),
        gateHint,
      ]}
      instead={instead}
      list={{ ...query, externalList: true, selectionBlockReason: blockReason }}
      confirmText={isJoining ? '加入并启动中...' : `确认加入并启动${count}`}
      canConfirm={isReady && selectedCount > 0}
      isBusy={isJoining}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
