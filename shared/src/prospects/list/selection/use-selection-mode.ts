import { useEffect, useRef, useState } from 'react';
import type { StoreApi } from 'zustand';
import { useOverlay } from '@/design/overlay';
import { showGlobalToast } from '@/design/theme';
import { formatCount } from '@/platform/format-count';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useLatest } from '@/platform/use-latest';
import { activeCompanies, companiesById } from '../../store/company-lists';
import { useCustomerStore, type CustomerContextValue } from '../../store/store';
import type { CompanyCardListProps } from '../props';
import { deselectRemoved } from './deselect';

/** All lists share one selection. It belongs to the list that started selecting last, and is cleared with it. */
const selectionOwner = new WeakMap<StoreApi<CustomerContextValue>, object>();

/** Whether a list contains the company and it is not deleted. */
const isKnown = (state: CustomerContextValue, id: number): boolean =>
  [state.companies, state.chatCardCompanies].some((list) => companiesById(activeCompanies(list)).has(id));

/**
 * Shares the selection with other lists while the list is selecting, and clears it afterwards. Returns a function that tells
 * whether another list is selecting.
 */
function useSharedSelection(isOn: boolean, isPreserved: boolean): () => boolean {
  const store = useCustomerStore();
  const [owner] = useState(() => ({}));
  /** The selection while the list's tab is hidden: React then ends the effect below, and starts it again afterwards. */
  const savedSelection = useRef<readonly number[]>([]);
  useEffect(() => {
    if (!isOn) {
      savedSelection.current = [];
      return;
    }
    const { selectedCompanyIds, setSelectedCompanyIds } = store.getState();
    const restorable = savedSelection.current.filter((id) => isKnown(store.getState(), id));
    if (!selectedCompanyIds.length) setSelectedCompanyIds(restorable);
    selectionOwner.set(store, owner);
    const stop = store.subscribe(deselectRemoved);
    return () => {
      stop();
      if (selectionOwner.get(store) !== owner) return;
      selectionOwner.delete(store);
      if (isPreserved) return;
      savedSelection.current = store.getState().selectedCompanyIds;
      store.getState().clearSelectedCompanies();
    };
  }, [isOn, isPreserved, store, owner]);
  return () => (selectionOwner.get(store) ?? owner) !== owner;
}

export interface SelectionMode {
  isOn: boolean;
  /** The user cannot start or end the selection. */
  isLocked: boolean;
  setIsOn: (on: boolean) => void;
}

/** Whether companies can be selected: controlled by the parent if it has a callback, else by the list. */
export function useSelectionMode(props: CompanyCardListProps): SelectionMode {
  const { lockSelectionMode: isLocked = false, onSelectionModeChange } = props;
  const store = useCustomerStore();
  const [isSelecting, setIsSelecting] = useState(false);
  const isOn = isLocked || (props.selectionMode ?? isSelecting);
  const isOtherSelecting = useSharedSelection(isOn, props.preserveSelectionOnUnmount ?? false);
  const member = useNavigationContext((state) => state.selectedOrgMemberUserId);
  /** The same component shows the recycle bin, and a colleague's companies. */
  const shownList = useLatest(`${member} ${props.trashMode === true}`);

  const setIsOn = onSelectionModeChange ?? setIsSelecting;
  const isStillOpen = useIsMounted();
  /** Offers to undo, because Escape is often pressed for another reason. */
  const onEscape = () => {
    const before = store.getState();
    const { selectedCompanyIds: ids } = before;
    const listAtPress = shownList.current;
    setIsOn(false);
    if (ids.length < 2) return;
    const undo = () => {
      if (!isStillOpen() || isOtherSelecting() || shownList.current !== listAtPress)
        return showGlobalToast('列表已切换，没有恢复选择');
      setIsOn(true);
      const { selectedCompanyIds: chosenSince, setSelectedCompanyIds } = store.getState();
      setSelectedCompanyIds([...new Set([...ids, ...chosenSince])]);
      deselectRemoved(store.getState(), before);
    };
    showGlobalToast(`已取消选择 ${formatCount(ids.length)} 家`, 'info', undefined, {
      label: '撤销',
      onPress: undo,
    });
  };
  useOverlay({ open: isOn && !isLocked, kind: 'dialog', onEscape });
  return { isOn, isLocked, setIsOn };
}
