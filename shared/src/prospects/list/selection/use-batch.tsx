import { useState } from 'react';
import { useCreditContext } from '@/credit/store';
import { showGlobalErrorNotice, useToast } from '@/design/theme';
import type { ProspectCompany } from '../../data/company';
import { fetchProspectCompaniesById } from '../../data/pages';
import type { GroupSection } from '../../grouping/props';
import { mergeSeaGroupIntoCompanies } from '../../rules/memberships';
import { hasExportRight } from '../../rules/rights';
import { useIsOwnScope } from '../../rules/use-own-scope';
import { BatchCompanyAddToGroupModal, BatchCompanyTagAddModal } from '../../shared-parts';
import { useCustomerStore } from '../../store/store';
import { leaveGroups } from './leave-groups';
import type { CompanyCardListProps } from '../props';
import { batchActions, type BatchAction } from './selection-rules';
import type { useLifecycle } from './use-lifecycle';
import type { SelectionMode } from './use-selection-mode';

type Change = (companies: readonly ProspectCompany[]) => readonly ProspectCompany[];

/** What can be done with all ticked companies at once. A deed that succeeds ends the choosing. */
export function useBatch(
  props: CompanyCardListProps,
  mode: SelectionMode,
  { askForMany }: ReturnType<typeof useLifecycle>,
  inOrder: () => readonly ProspectCompany[],
) {
  const { trashMode = false } = props;
  const store = useCustomerStore();
  const { showError } = useToast();
  const isExportAllowed = useCreditContext(({ account }) => hasExportRight(account));
  const isOwnScope = useIsOwnScope(props.selectedChatId);
  const [dialog, setDialog] = useState<'tags' | GroupSection | null>(null);
  const [ids, setIds] = useState<readonly number[]>([]);
  const [running, setRunning] = useState<BatchAction | null>(null);
  const ticked = () => store.getState().selectedCompanyIds;
  /** Whoever has ticked others meanwhile goes on choosing. */
  const leave = (done: readonly number[]) => {
    const known = new Set(done);
    const others = ticked().filter((id) => !known.has(id));
    if (others.length) store.getState().setSelectedCompanyIds(others);
    else mode.request(false);
  };
  /** In the order of the list; those that a later search hides come last. */
  const knownOfTicked = () => {
    const { companies: all, chatCardCompanies } = store.getState();
    const missing = new Set(ticked());
    return [...inOrder(), ...all, ...chatCardCompanies].filter(({ id }) => missing.delete(id));
  };
  /** Reads those that no list in memory holds: a search may hide them while the main list is incomplete. */
  const readTicked = async (): Promise<readonly ProspectCompany[] | null> => {
    const known = knownOfTicked();
    const missing = ticked().filter((id) => !known.some((company) => company.id === id));
    if (!missing.length) return known;
    const answer = await fetchProspectCompaniesById(missing);
    if (answer.error === undefined) return [...known, ...answer.data];
    showGlobalErrorNotice(answer, { fallback: '潜客列表加载失败' });
    return null;
  };
  const changeBoth = (change: Change) => {
    const { setCompanies, setChatCardCompanies } = store.getState();
    setCompanies(change);
    setChatCardCompanies(change);
  };
  const open = (wanted: 'tags' | GroupSection) => {
    setIds(ticked());
    setDialog(wanted);
  };

  const deeds: Record<BatchAction, () => unknown> = {
    tag: () => open('tags'),
    joinGroup: () => open('sea'),
    joinPool: () => open('outreach'),
    async leaveGroup() {
      const chosen = ticked();
      const companies = await readTicked();
      if (!companies) return;
      const { groups, isDone } = await leaveGroups(companies);
      if (groups.size)
        changeBoth((list) =>
          list.map((company) =>
            groups.has(company.id) ? { ...company, sea_groups: groups.get(company.id) } : company,
          ),
        );
      if (isDone) leave(chosen);
    },
    async quote() {
      const chosen = ticked();
      const companies = await readTicked();
      if (!companies?.length) return;
      props.onBatchQuoteFollowUp?.(companies);
      leave(chosen);
    },
    async export() {
      // The sheet lists them as the screen does, whichever was ticked first.
      const chosen = [...new Set([...knownOfTicked().map(({ id }) => id), ...ticked()])];
      const isSaved = await store.getState().exportSelectedCompanies(chosen);
      if (isSaved) leave(chosen);
      else if (isSaved === false) showError('导出失败，请稍后重试');
    },
    trash: () => askForMany('trash', ticked(), () => leave([])),
    restore: () => askForMany('restore', ticked(), () => leave([])),
  };

  const close = () => setDialog(null);
  return {
    isExportAllowed,
    actions: batchActions({
      trashMode,
      isLocked: mode.isLocked,
      isOwnScope,
      mayExport: isExportAllowed,
      canTrash: props.onTrashCompanies !== undefined,
      canRestore: props.onRestoreCompanies !== undefined,
    }),
    /** What is being done: one thing at a time. */
    running,
    run: (action: BatchAction): void => {
      if (!ticked().length || running) return;
      setRunning(action);
      void Promise.resolve(deeds[action]()).finally(() => setRunning(null));
    },
    dialogs: (
      <>
        {dialog === 'tags' ? (
          <BatchCompanyTagAddModal visible companyIds={ids} onClose={close} onSuccess={() => leave(ids)} />
        ) : null}
        {dialog === 'sea' || dialog === 'outreach' ? (
          <BatchCompanyAddToGroupModal
            visible
            companyIds={ids}
            section={dialog}
            onClose={close}
            onSeaGroupSuccess={(group, result) => {
              changeBoth((list) => mergeSeaGroupIntoCompanies(list, ids, group));
              props.onBatchAddToGroupSuccess?.(group, result);
              leave(ids);
            }}
            onOutreachPoolSuccess={(pool, startedCount, startedIds) => {
              props.onBatchAddToOutreachPoolSuccess?.(pool, startedCount, startedIds);
              leave(ids);
            }}
          />
        ) : null}
      </>
    ),
  };
}
