import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

export interface PointsAccount {
  member_type: number;
  member_expired: boolean;
  points?: number;
}
export interface BackgroundCheckQuota {
  free_remaining: number;
  free_total: number;
  expire_at: string | null;
  point_price: number;
  next_expire_at: string | null;
  is_enterprise: boolean;
}
export interface CreditNotifyMessage {
  id: number;
  type: string;
  created_at: string;
  [field: string]: unknown;
}

/** Points and membership, as every screen reads them before it offers a paid action. */
export interface CreditState {
  credit: number;
  account: PointsAccount | null;
  quotaEnabled: boolean;
  remainingQuota: number;
  backgroundCheckQuota: BackgroundCheckQuota | null;
  notifyMessages: CreditNotifyMessage[];
  readNotifyMessage(id: number): Promise<boolean>;
  clearNotifyMessages(): void;
  refreshCredit(): Promise<void>;
}

export const createCreditStore = () =>
  createStore<CreditState>((set) => ({
    credit: 0,
    account: null,
    quotaEnabled: false,
    remainingQuota: 0,
    backgroundCheckQuota: null,
    notifyMessages: [],
    readNotifyMessage: async () => false,
    clearNotifyMessages: () => set({ notifyMessages: [] }),
    refreshCredit: async () => {},
  }));

const store = defineSimpleStore('a CreditProvider', 'useCreditContext', createCreditStore);
export const CreditProvider = store.Provider;
export const useCreditContext = store.useContext;
