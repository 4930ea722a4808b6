import { useSyncExternalStore } from 'react';
import { nativeServices } from '@/platform/native-services';
import type { IosIapService } from '@/platform/phone-services';
import { isIOS } from '@/platform/platform';

/** The store that the iPhone's purchases must go through; null wherever a code is scanned instead. */
export const phoneStore = (): IosIapService | null => (isIOS() ? (nativeServices().purchases ?? null) : null);

/** Nothing until the store has loaded the product. */
export const useStorePrice = (
  store: IosIapService,
  productId: string | undefined,
  count?: number,
): string | undefined =>
  useSyncExternalStore(store.subscribe, () =>
    productId ? store.getLocalizedPrice(productId, count) : undefined,
  );
