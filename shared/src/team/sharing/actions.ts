import type { StoreApi } from 'zustand';
import { mergeBrokenRead, type PagedRead } from '@/core/http';
import type { ProspectCompany } from '@/prospects/data/company';
import { mergeCompaniesForIncrementalDisplay } from '@/prospects/store/merge';
import {
  createMessageSharing,
  deleteSharingGroup,
  getSharingByHash,
  fetchAllSharingProspectCompanies,
  getSharingProspectCompanyDetail,
  type SharedChat,
} from './api';
import type { SharingState } from './store';

/** Keeps the known companies after a failed reading, which is incomplete. */
const companiesAfter = (
  { items, failure }: PagedRead<ProspectCompany>,
  known: readonly ProspectCompany[] = [],
) => ({
  sharingCompanies: failure ? mergeBrokenRead(items, known) : items,
  sharingCompaniesFailed: Boolean(failure),
});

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
    const companies = await fetchAllSharingProspectCompanies(hash);
    if (!isCurrent()) return null;
    setState({ group, groupMessages: messages, ...companiesAfter(companies) });
    return response.data;
  },
  async refreshCompanies(): Promise<void> {
    const { group } = getState();
    if (!group) return;
    const companies = await fetchAllSharingProspectCompanies(group.meta.hash);
    if (getState().group === group)
      setState(({ sharingCompanies }) => companiesAfter(companies, sharingCompanies));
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
