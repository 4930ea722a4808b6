import { Fragment, useEffect, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';
import { AccountReadings, AccountReadingsContext } from '@/core/reading/account-readings';

/**
 * What stands inside belongs to one user: when another one signs in, or this one signs out, it is made anew, and
 * with it every store, everything typed and everything read. A guest who signs in keeps it all, and so does a user
 * whose session was lost: the login gate opens over the page as it is.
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
  useEffect(() => () => readings.empty(), [readings]);
  return (
    <AccountReadingsContext value={readings}>
      <Fragment key={number}>{children}</Fragment>
    </AccountReadingsContext>
  );
}
