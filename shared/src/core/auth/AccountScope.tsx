import { Fragment, useEffect, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';
import { AccountQueryCache, AccountQueryCacheContext } from '@/core/reading/account-query-cache';

/**
 * Remounts its children when another user signs in or this one signs out, so that all stores, input and
 * cached data belong to one user. A guest who signs in keeps everything. Losing the session remounts nothing
 * either: `authData` keeps the user id, and the login gate opens above the page.
 */
export function AccountScope({ children }: { children?: ReactNode }) {
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  const [scope, setScope] = useState(() => ({
    owner: userId,
    mountKey: 0,
    queryCache: new AccountQueryCache(),
  }));
  if (userId !== scope.owner) {
    setScope(
      scope.owner === null
        ? { ...scope, owner: userId }
        : { owner: userId, mountKey: scope.mountKey + 1, queryCache: new AccountQueryCache() },
    );
  }
  const { mountKey, queryCache } = scope;
  useEffect(() => () => queryCache.clear(), [queryCache]);
  return (
    <AccountQueryCacheContext value={queryCache}>
      <Fragment key={mountKey}>{children}</Fragment>
    </AccountQueryCacheContext>
  );
}
