import { useEffect, useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { useAuthStore } from '@/core/auth';
import { navigationContext } from '@/navigation/navigation-context';
import { useSignOut } from '@/navigation/sign-out';
import { createAddressStore, type AddressStore } from './address-store';
import { createDeletionStore, type DeletionStore } from './deletion-store';
import { createWechatStore, type WechatStore } from './wechat-store';

export interface Security {
  address: AddressStore;
  wechat: WechatStore;
  deletion: DeletionStore;
}

/** The stores for the account's sign-in methods and its deletion; they live as long as the calling component. */
export function useSecurity({
  allowsSingleAddress = false,
}: { allowsSingleAddress?: boolean } = {}): Security {
  const auth = useAuthStore();
  const navigationStore = navigationContext.useStoreApi();
  const chat = ChatContext.useStoreApi();
  const signOut = useSignOut();
  const [security] = useState<Security>(() => ({
    address: createAddressStore({ auth, navigationStore }, allowsSingleAddress),
    wechat: createWechatStore({ auth, navigationStore }),
    deletion: createDeletionStore({ auth, navigationStore, chat, signOut }),
  }));
  useEffect(
    () => () => {
      security.address.getState().close();
      security.deletion.getState().close();
    },
    [security],
  );
  return security;
}
