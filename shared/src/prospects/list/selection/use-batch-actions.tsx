import { useState, type ReactNode } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { showGlobalErrorNotice, useToast } from '@/design/theme';
import { rememberSelection } from '@/platform/remember-selection';
import type { ProspectCompany } from '../../data/company';
import { fetchProspectCompaniesById } from '../../data/pages';
import type { GroupKind } from '../../grouping/props';
import { mergeSeaGroupIntoCompanies } from '../../rules/memberships';
import { useExportRight } from '../../rules/use-export-right';
import { useIsOwnScope } from '../../rules/use-is-own-scope';
import { BatchCompanyAddToGroupModal, BatchCompanyTagAddModal } from '../../shared-parts';
import { useCustomerContext, useCustomerStore } from '../../store/store';
import { leaveGroups } from './leave-groups';
import type { CompanyCardListProps } from '../props';
import { batchActions, type BatchAction } from './selection-rules';
import type { useLifecycleConfirmation } from './use-lifecycle-confirmation';
import type { SelectionMode } from './use-selection-mode';

interface OpenDialog {
  kind: 'tags' | GroupKind;
  /** The companies that were selected when it opened. */
  ids: readonly number[];
}

/** Returns which of the companies selected at the press still are. */
type ReadIds = () => readonly number[];

interface StillSelectedProps {
  ids: readonly number[];
  children: (ids: readonly number[]) => ReactNode;
}
/** Companies that are deleted elsewhere while a dialog is open are no longer selected. */
const StillSelected = ({ ids, children }: StillSelectedProps) =>
  children(useCustomerContext(useShallow((state) => ids.filter(state.isCompanySelected))));

/** The batch actions of a list. A successful action ends the selection. */
export function useBatchActions(
  props: CompanyCardListProps,
  mode: SelectionMode,
  { confirmMany }: ReturnType<typeof useLifecycleConfirmation>,
  listInOrder: () => readonly ProspectCompany[],
) {
  const { trashMode = false } = props;
  const store = useCustomerStore();
  const { changeLists } = store.getState();
  const { showError } = useToast();
  const exportRight = useExportRight();
  const isOwnScope = useIsOwnScope(props.selectedChatId);
  const [dialog, setDialog] = useState<OpenDialog | null>(null);
  const [running, setRunning] = useState<BatchAction | null>(null);
  const selectedIds = () => store.getState().selectedCompanyIds;
  /** Ends the selection, or keeps the companies that were selected meanwhile. */
  const endSelection = (done: readonly number[]) => {
    const doneIds = new Set(done);
    const others = selectedIds().filter((id) => !doneIds.has(id));
    if (others.length) store.getState().setSelectedCompanyIds(others);
    else mode.setIsOn(false);
  };
  /** The companies in list order; hidden ones come last. */
  const loadedCompanies = (ids: readonly number[]) => {
    const { companies: all, chatCardCompanies } = store.getState();
    const remainingIds = new Set(ids);
    // A company can be in several lists: `delete` returns true only for the first.
    return [...listInOrder(), ...all, ...chatCardCompanies].filter(({ id }) => remainingIds.delete(id));
  };
  /**
   * Also loads selected companies that no list in memory contains: a search may hide them while the main list is
   * incomplete.
   */
  const readSelection = async (readIds: ReadIds): Promise<readonly ProspectCompany[] | null> => {
    const ids = readIds();
    const loaded = loadedCompanies(ids);
    const missing = ids.filter((id) => !loaded.some((company) => company.id === id));
    if (!missing.length) return loaded;
    const response = await fetchProspectCompaniesById(missing);
    const stillSelected = new Set(readIds());
    if (response.error === undefined)
      return [...loaded, ...response.data].filter(({ id }) => stillSelected.has(id));
    showGlobalErrorNotice(response, { fallback: '潜客列表加载失败' });
    return null;
  };
  const open = (kind: OpenDialog['kind']) => setDialog({ kind, ids: selectedIds() });

  const handlers: Record<BatchAction, (readIds: ReadIds) => unknown> = {
    tag: () => open('tags'),
    joinGroup: () => open('sea'),
    joinPool: () => open('pool'),
    async leaveGroup(readIds) {
      const chosen = readIds();
      const companies = await readSelection(readIds);
      if (!companies) return;
      const { groups, isDone } = await leaveGroups(companies);
      changeLists((list) =>
        list.map((company) =>
          groups.has(company.id) ? { ...company, sea_groups: groups.get(company.id) } : company,
        ),
      );
      if (isDone) endSelection(chosen);
    },
    async quote(readIds) {
      const chosen = readIds();
      const companies = await readSelection(readIds);
      if (!companies?.length) return;
      props.onBatchQuoteFollowUp?.(companies);
      endSelection(chosen);
    },
    async export(readIds) {
      if (!(await exportRight.check(() => run('export', readIds)))) return;
      const ids = readIds();
      if (!ids.length) return;
      // Exports in list order, not in selection order.
      const chosen = [...new Set([...loadedCompanies(ids).map(({ id }) => id), ...ids])];
      const isSaved = await store.getState().exportSelectedCompanies(chosen);
      if (isSaved) endSelection(chosen);
      else if (isSaved === false) showError('导出失败，请稍后重试');
    },
    // The companies are deselected when they are moved.
    trash: (readIds) => confirmMany('trash', readIds, () => endSelection([])),
    restore: (readIds) => confirmMany('restore', readIds, () => endSelection([])),
  };

  const run = (action: BatchAction, readIds: ReadIds = rememberSelection(selectedIds)): void => {
    if (running) return;
    setRunning(action);
    void Promise.resolve(handlers[action](readIds)).finally(() => setRunning(null));
  };
  const close = () => setDialog(null);
  const renderDialog = (kind: OpenDialog['kind'], ids: readonly number[]) =>
    kind === 'tags' ? (
      <BatchCompanyTagAddModal companyIds={ids} onClose={close} onSuccess={() => endSelection(ids)} />
    ) : (
      <BatchCompanyAddToGroupModal
        companyIds={ids}
        kind={kind}
        onClose={close}
        onSeaGroupSuccess={(group, result) => {
          changeLists((list) => mergeSeaGroupIntoCompanies(list, ids, group));
          props.onBatchAddToGroupSuccess?.(group, result);
          endSelection(ids);
        }}
        onOutreachPoolSuccess={(pool, startedCount, startedIds) => {
          props.onBatchAddToOutreachPoolSuccess?.(pool, startedCount, startedIds);
          endSelection(ids);
        }}
      />
    );
  return {
    isExportAllowed: exportRight.isOffered,
    actions: batchActions({
      trashMode,
      isLocked: mode.isLocked,
      isOwnScope,
      canExport: exportRight.isOffered,
      canTrash: props.onTrashCompanies !== undefined,
      canRestore: props.onRestoreCompanies !== undefined,
    }),
    /** The running action; one at a time. */
    running,
    run: (action: BatchAction) => run(action),
    dialog: dialog && (
      <StillSelected ids={dialog.ids}>{(ids) => renderDialog(dialog.kind, ids)}</StillSelected>
    ),
  };
}
