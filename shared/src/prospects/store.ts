import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The customer store: the user's prospect companies. */
export interface CustomerState {
  loading: boolean;
}

const store = defineSimpleStore('a CustomerProvider', 'useCustomerContext', () =>
  createStore<CustomerState>(() => ({ loading: false })),
);
export const CustomerProvider = store.Provider;
export const useCustomerContext = store.useContext;
