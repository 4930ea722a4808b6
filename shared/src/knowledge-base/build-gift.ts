import { apiCall, readBody, type ApiResult } from '@/core/http';
import { optionalData, useReading } from '@/core/reading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { MIN_AWAY_MS } from '@/platform/on-return';
import { useOnReturn } from '@/platform/use-on-return';

/** State of the membership given for building a first knowledge base. */
interface KbBuildGiftState {
  enabled: boolean;
  granted: boolean;
  is_enterprise: boolean;
  has_kb?: boolean;
}

const CACHE_TTL_MS = 5 * 60 * 1000;

/** As for all `/kb/` calls, the payload is in `data` or is the body itself. */
const getKbBuildGift = async (): Promise<ApiResult<KbBuildGiftState>> =>
  readBody(
    await apiCall<KbBuildGiftState & { data?: KbBuildGiftState }>('/kb/build-gift'),
    (body) => body.data ?? body,
  );

const shouldShowKbBuildGiftPromo = (isSignedIn: boolean, gift: KbBuildGiftState | null): boolean =>
  isSignedIn && gift?.enabled === true && !gift.granted && !gift.is_enterprise && gift.has_kb === false;

/** Shared by the sidebar and the product page; they read it once. */
export function useKbBuildGift(isSignedIn: boolean) {
  const reading = useReading(isSignedIn ? ['knowledge base', 'gift'] : null, getKbBuildGift, {
    freshForMs: CACHE_TTL_MS,
  });
  const { retry: refresh } = reading;
  const state = optionalData(reading) ?? null;
  // Team members get no gift, and the cached state may be older than the membership.
  const isInOrganization = useNavigationContext(({ userInfo }) => isInActiveOrganization(userInfo));
  const showPromo = !isInOrganization && shouldShowKbBuildGiftPromo(isSignedIn, state);
  // The gift may have been granted on another device.
  useOnReturn(refresh, showPromo ? MIN_AWAY_MS : null);
  return { state, showPromo, refresh };
}
