import { useEffect, useState, type ReactNode } from 'react';
import { createStore } from 'zustand';
import { createStoreContext } from '@/platform/store-context';
import { isStandaloneSharingRoute } from './web-path';

interface LoginGateOptions {
  /** The route to open after signing in. */
  redirectTo?: string;
}
/** The login gate is the sign-in dialog above the page, which stays unchanged below it. */
interface LoginGateState {
  isOpen: boolean;
  redirectTo: string | undefined;
  openLogin(options?: LoginGateOptions): void;
  closeLogin(): void;
  consumeRedirectTo(): string | undefined;
}

type Operations = Pick<LoginGateState, 'openLogin' | 'closeLogin' | 'consumeRedirectTo'>;
interface LoginGateGlobals extends Partial<Operations> {
  isOpen: boolean;
  /** A request to open the gate before it was mounted. */
  pending?: LoginGateOptions | undefined;
}

/**
 * The operations of the mounted gate, for code outside of React. Global, so that this module still finds the gate after a
 * hot reload.
 */
const registry: LoginGateGlobals = ((
  globalThis as { __vostrelLoginGate?: LoginGateGlobals }
).__vostrelLoginGate ??= { isOpen: false });

let isDeclined = false;
const resetDeclined = () => void (isDeclined = false);
/**
 * Whether the user has closed the gate and done nothing since. Background requests must not open it again.
 */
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
    const operations: Operations = { openLogin, closeLogin, consumeRedirectTo };
    Object.assign(registry, operations);
    const { pending } = registry;
    registry.pending = undefined;
    if (pending) openLogin(pending);
    return () => {
      // A newer gate may have replaced them.
      if (registry.openLogin !== openLogin) return;
      for (const name of Object.keys(operations) as (keyof Operations)[]) delete registry[name];
    };
  }, [store]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** Opens the gate, except above shared chats and files. If none is mounted yet, it opens as soon as one is. */
export function openLoginGate(options?: LoginGateOptions): void {
  if (isStandaloneSharingRoute()) registry.pending = undefined;
  else if (registry.openLogin) registry.openLogin(options);
  else registry.pending = options ?? {};
}
export const closeLoginGate = (): void => registry.closeLogin?.();
/**
 * Closes the gate because the user does not want to sign in now. The next click, key press or drop allows it
 * to open again. Not used after a sign-in, or the next lost session would not be reported.
 */
export function declineLogin(): void {
  isDeclined = true;
  for (const event of ['click', 'keydown', 'drop'])
    window.addEventListener(event, resetDeclined, { capture: true, once: true });
  closeLoginGate();
}
export const isLoginGateOpen = (): boolean => registry.isOpen;
export const consumeLoginRedirectTo = (): string | undefined => registry.consumeRedirectTo?.();
