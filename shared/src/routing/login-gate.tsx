import { useEffect, useState, type ReactNode } from 'react';
import { createStore } from 'zustand';
import { createStoreContext } from '@/platform/store-context';
import { isStandaloneSharingRoute } from './web-path';

interface LoginGateOptions {
  /** Where to go after signing in. */
  redirectTo?: string;
}
export interface LoginGateState {
  isOpen: boolean;
  redirectTo: string | undefined;
  openLogin(options?: LoginGateOptions): void;
  closeLogin(): void;
  consumeRedirectTo(): string | undefined;
}

type Operations = Pick<LoginGateState, 'openLogin' | 'closeLogin' | 'consumeRedirectTo'>;
interface LoginGateGlobals extends Partial<Operations> {
  isOpen: boolean;
  pending?: { options?: LoginGateOptions } | undefined;
}

/** One record for the whole page, so that code outside every screen can open the gate at any moment. */
const registry: LoginGateGlobals = ((
  globalThis as { __vostrelLoginGate?: LoginGateGlobals }
).__vostrelLoginGate ??= { isOpen: false });

let isDeclined = false;
const reconsider = () => void (isDeclined = false);
/** The user has closed the gate, and pressed nothing since: what goes on by itself is no reason to open it again. */
export const isLoginDeclined = (): boolean => isDeclined;

const createLoginGateStore = () =>
  createStore<LoginGateState>((set, get) => ({
    isOpen: false,
    redirectTo: undefined,
    openLogin(options) {
      if (isStandaloneSharingRoute()) return;
      registry.isOpen = true;
      set({ isOpen: true, redirectTo: options?.redirectTo });
    },
    closeLogin() {
      registry.isOpen = false;
      set({ isOpen: false, redirectTo: undefined });
    },
    consumeRedirectTo() {
      const { redirectTo } = get();
      set({ redirectTo: undefined });
      return redirectTo;
    },
  }));

const context = createStoreContext<LoginGateState>('useLoginGate must be used within LoginGateProvider');
export const useLoginGate = context.useContext;

export function LoginGateProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(createLoginGateStore);
  useEffect(() => {
    const { openLogin, closeLogin, consumeRedirectTo } = store.getState();
    const mine: Operations = { openLogin, closeLogin, consumeRedirectTo };
    Object.assign(registry, mine);
    const { pending } = registry;
    registry.pending = undefined;
    if (pending) openLogin(pending.options);
    return () => {
      // A newer gate may have registered since: leave its entries alone.
      for (const name of Object.keys(mine) as (keyof Operations)[]) {
        if (registry[name] === mine[name]) delete registry[name];
      }
    };
  }, [store]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** Opens the gate, or keeps the request until a screen that has one appears. */
export function openLoginGate(options?: LoginGateOptions): void {
  if (isStandaloneSharingRoute()) registry.pending = undefined;
  else if (registry.openLogin) registry.openLogin(options);
  else registry.pending = options ? { options } : {};
}
export const closeLoginGate = (): void => registry.closeLogin?.();
/** Closes it for a user who would rather not sign in now. After a sign-in the next lost session is to be told at once. */
export function declineLogin(): void {
  isDeclined = true;
  for (const press of ['click', 'keydown', 'drop'])
    window.addEventListener(press, reconsider, { capture: true, once: true });
  closeLoginGate();
}
export const isLoginGateOpen = (): boolean => registry.isOpen;
export const consumeLoginRedirectTo = (): string | undefined => registry.consumeRedirectTo?.();
