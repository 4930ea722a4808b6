import { useCallback, useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { apiCall, readBody, type ApiResult } from '@/core/http';

/** The membership that the service gives for a first knowledge base. */
export interface KbBuildGiftState {
  enabled: boolean;
  granted: boolean;
  is_enterprise: boolean;
  has_kb: boolean;
}

const CACHE_TTL_MS = 5 * 60 * 1000;
interface Known {
  userId: string;
  gift: KbBuildGiftState;
  readAt: number;
}
/** One for the page: sidebar and product page ask for the same. */
const cache = createStore<{ known: Known | null }>(() => ({ known: null }));
let pending: { userId: string; gift: Promise<KbBuildGiftState | null> } | null = null;

const getKbBuildGift = async (): Promise<ApiResult<KbBuildGiftState>> =>
  readBody(await apiCall<{ data?: KbBuildGiftState }>('/kb/build-gift'), ({ data }) => data);

async function read(userId: string): Promise<KbBuildGiftState | null> {
  const { data: gift, error } = await getKbBuildGift();
  if (pending?.userId === userId) pending = null;
  if (error !== undefined) return null;
  cache.setState({ known: { userId, gift, readAt: Date.now() } });
  return gift;
}

export async function loadOnce(userId: string): Promise<KbBuildGiftState | null> {
  const { known } = cache.getState();
  if (known?.userId === userId && Date.now() - known.readAt < CACHE_TTL_MS) return known.gift;
  if (pending?.userId !== userId) pending = { userId, gift: read(userId) };
  return pending.gift;
}

export const shouldShowKbBuildGiftPromo = (isSignedIn: boolean, gift: KbBuildGiftState | null): boolean =>
  isSignedIn && gift?.enabled === true && !gift.granted && !gift.is_enterprise && !gift.has_kb;

export function useKbBuildGift(isSignedIn: boolean) {
  const userId = useAuthContext((auth) => auth.authData?.userId ?? '');
  const state = useStore(cache, ({ known }) => (isSignedIn && known?.userId === userId ? known.gift : null));
  useEffect(() => {
    if (isSignedIn) void loadOnce(userId);
  }, [isSignedIn, userId]);
  const refresh = useCallback(() => {
    cache.setState({ known: null });
    return loadOnce(userId);
  }, [userId]);
  return { state, showPromo: shouldShowKbBuildGiftPromo(isSignedIn, state), refresh };
}
