import type { StoreApi } from 'zustand';
import {
  createMessageSharing,
  deleteSharingGroup,
  getSharingByHash,
  fetchAllSharingProspectCompanies,
  getSharingProspectCompanyDetail,
  type SharedChat,
} from './api';
import { mergeCompaniesForIncrementalDisplay } from '@/prospects/store/merge';
import type { SharingState } from './store';

const companiesOf = async (hash: string) => {
  const { items, failure } = await fetchAllSharingProspectCompanies(hash);
  return { sharingCompanies: items, sharingCompaniesFailed: Boolean(failure) };
};

export const createActions = ({ getState, setState }: StoreApi<SharingState>) => ({
  async readByHash(hash: string, isCurrent: () => boolean): Promise<SharedChat | null | 'failed'> {
    const response = await getSharingByHash(hash);
    if (!isCurrent()) return null;
    if (response.error !== undefined) {
      getState().clearSharingSession();
      return response.status === 404 ? null : 'failed';
    }
    const { group, messages } = response.data;
    // The chat is shown even if its companies fail to load.
    const companies = await companiesOf(hash);
    if (!isCurrent()) return null;
    setState({ group, groupMessages: messages, ...companies });
    return response.data;
  },
  async refreshCompanies(): Promise<void> {
    const { group } = getState();
    if (!group) return;
    const companies = await companiesOf(group.meta.hash);
    if (getState().group === group) setState(companies);
  },
  async refreshCompany(id: number): Promise<void> {
    const { group } = getState();
    if (!group) return;
    const { data, error } = await getSharingProspectCompanyDetail(group.meta.hash, id);
    if (error !== undefined) console.error('refreshSharingSpecificCompany failed:', error);
    else if (getState().group === group)
      setState(({ sharingCompanies }) => ({
        sharingCompanies: [...mergeCompaniesForIncrementalDisplay(sharingCompanies, [data])],
      }));
  },
  async createSharing(...messages: Parameters<SharingState['createSharing']>) {
    const { data, error } = await createMessageSharing(...messages);
    return error === undefined ? data : null;
  },
  async deleteSharing(id: number): Promise<boolean> {
    const { error } = await deleteSharingGroup(id);
    if (error !== undefined) return false;
    if (getState().group?.id === id) getState().clearSharingSession();
    return true;
  },
});
