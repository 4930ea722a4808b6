import { useEffect } from 'react';
import { useStore } from 'zustand';
import { defineEntityStore } from '../store/entity-store';

interface Editing {
  isOpen: boolean;
  /** The last press that has been answered. */
  answered: number | undefined;
}
const useAllEditing = defineEntityStore<Editing>();

/**
 * Whether a company shows its form. A form that was opened stays so until it is saved or left, also while its tab is not in
 * front; a press opens it once and not again when its tab comes back.
 */
export function useEditing(companyId: number, request: number | undefined) {
  const store = useAllEditing();
  const editing = useStore(store, (all) => all[companyId]);
  const isAsked = request !== undefined && request !== editing?.answered;
  useEffect(() => {
    if (isAsked) store.setState({ [companyId]: { isOpen: true, answered: request } });
  }, [store, companyId, isAsked, request]);
  return {
    isEditing: isAsked || editing?.isOpen === true,
    setEditing: (isOpen: boolean) => store.setState({ [companyId]: { isOpen, answered: request } }),
  };
}
