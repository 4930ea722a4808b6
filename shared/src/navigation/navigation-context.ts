import { defineAccountStore } from '@/core/auth';
import { createNavigationStore } from './create-navigation-store';
import type { NavigationContextValue } from './navigation-state';

export type { NavigationContextValue } from './navigation-state';

export const navigationContext = defineAccountStore<NavigationContextValue>(
  'a NavigationProvider',
  'useNavigationContext',
  createNavigationStore,
);
export const NavigationProvider = navigationContext.Provider;
export const useNavigationContext = navigationContext.useContext;
