import { Fragment, useState, type ReactNode } from 'react';
import { useAuthContext } from '@/core/auth';

/**
 * What stands inside belongs to one user: when another one signs in, or this one signs out, it is made anew, and
 * with it every store and everything typed. A guest who signs in keeps it all, and so does a user whose session was
 * lost: the login gate opens over the page as it is.
 */
export function AccountScope({ children }: { children?: ReactNode }) {
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  const [scope, setScope] = useState({ owner: userId, number: 0 });
  if (userId !== scope.owner)
    setScope({ owner: userId, number: scope.owner === null ? scope.number : scope.number + 1 });
  return <Fragment key={scope.number}>{children}</Fragment>;
}
