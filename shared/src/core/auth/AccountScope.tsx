import { Fragment, useEffect, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';
import { AccountReadings, AccountReadingsContext } from '@/core/reading/account-readings';

/**
 * Remounts its children when another user signs in or this one signs out, so that all stores, input and
 * cached data belong to one user. A guest who signs in keeps everything. So does a user whose session was
 * lost: the login gate opens above the unchanged page.
 */
export function AccountScope({ children }: { children?: ReactNode }) {
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  const [scope, setScope] = useState(() => ({ owner: userId, number: 0, readings: new AccountReadings() }));
  if (userId !== scope.owner) {
    setScope(
      scope.owner === null
        ? { ...scope, owner: userId }
        : { owner: userId, number: scope.number + 1, readings: new AccountReadings() },
    );
  }
  const { number, readings } = scope;
  useEffect(() => () => readings.clear(), [readings]);
  return (
    <AccountReadingsContext value={readings}>
      <Fragment key={number}>{children}</Fragment>
    </AccountReadingsContext>
  );
}
