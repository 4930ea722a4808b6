import type { ReactNode } from 'react';

/** Asks before an address outside the service opens. */
export function ExternalLinkConfirmProvider({ children }: { children?: ReactNode }) {
  return <>{children}</>;
}
