import { useSyncExternalStore } from 'react';
import { nativeServices } from '@/platform/native-services';
import type { IosIapService } from '@/platform/phone-services';
import { isIOS } from '@/platform/platform';

/** The App Store service, which iPhones must use for purchases; null on all other devices. */
export const getAppStore = (): IosIapService | null =>
  isIOS() ? (nativeServices().purchases ?? null) : null;

/** The localized price; undefined until the product is loaded. */
export const useAppStorePrice = (
  appStore: IosIapService,
  productId: string | undefined,
  count?: number,
): string | undefined =>
  useSyncExternalStore(appStore.subscribe, () =>
    productId ? appStore.getLocalizedPrice(productId, count) : undefined,
  );
