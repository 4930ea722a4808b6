import { useEffect } from 'react';
import { useStore } from 'zustand';
import { defineEntityStore } from '../store/entity-store';

interface Editing {
  isOpen: boolean;
  /** The newest handled request. */
  handled: number;
}
const useEditingStore = defineEntityStore<Editing>();

/**
 * Tracks whether a company's form is open. It stays open until it is saved or closed, also in a hidden tab; each
 * request opens it once.
 */
export function useEditing(companyId: number, request: number | undefined) {
  const store = useEditingStore();
  const editing = useStore(store, (all) => all[companyId]);
  const isRequested = request !== undefined && request > (editing?.handled ?? 0);
  useEffect(() => {
    if (isRequested) store.setState({ [companyId]: { isOpen: true, handled: request } });
  }, [store, companyId, isRequested, request]);
  return {
    isEditing: isRequested || editing?.isOpen === true,
    setEditing: (isOpen: boolean) =>
      store.setState((all) => ({ [companyId]: { isOpen, handled: all[companyId]?.handled ?? 0 } })),
  };
}
