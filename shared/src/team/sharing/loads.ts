import type { StoreApi } from 'zustand';
import { createMessageSharing, readSharedChat, readSharedCompanies, type SharedChat } from './api';
import type { SharingState } from './store';

export const createLoads = ({ getState, setState }: StoreApi<SharingState>) => ({
  async readByHash(hash: string, isCurrent: () => boolean): Promise<SharedChat | null | 'failed'> {
    const chat = await readSharedChat(hash);
    if (!isCurrent()) return null;
    if (!chat || chat === 'failed') {
      getState().clearSharingSession();
      return chat;
    }
    const sharingCompanies = await readSharedCompanies(hash);
    if (!isCurrent()) return null;
    setState({ group: chat.group, groupMessages: chat.messages, sharingCompanies });
    return chat;
  },
  async createSharing(...messages: Parameters<SharingState['createSharing']>) {
    const { data } = await createMessageSharing(...messages);
    return data?.group?.meta?.hash ? { group: data.group } : null;
  },
});
