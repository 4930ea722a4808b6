import { lazyPart } from '@/platform/lazy-part';
import { Suspense, useMemo, useState, type ReactNode } from 'react';
import { ensureExternalUrlScheme, openUrlDirect, shouldConfirmExternalUrl } from './address';
import { ExternalLinkConfirmContext, type OpenExternalUrl } from './context';

const ExternalLinkConfirmModal = lazyPart(
  async () => (await import('./ExternalLinkConfirmModal')).ExternalLinkConfirmModal,
);

interface Pending {
  url: string;
  unreachable: boolean;
  showLinkHints: boolean;
}

/** Asks before an address outside the service opens. Mounted once, around every screen. */
export function ExternalLinkConfirmProvider({ children }: { children?: ReactNode }) {
  const [pending, setPending] = useState<Pending | null>(null);
  const value = useMemo(() => {
    const openExternalUrl: OpenExternalUrl = (address, options = {}) => {
      const url = ensureExternalUrlScheme(address);
      if (!url) return;
      if (!shouldConfirmExternalUrl(url)) return openUrlDirect(url);
      setPending({
        url,
        unreachable: options.unreachable === true,
        showLinkHints: options.showLinkHints !== false,
      });
    };
    return { openExternalUrl };
  }, []);
  return (
    <ExternalLinkConfirmContext value={value}>
      {children}
      {pending ? (
        <Suspense>
          <ExternalLinkConfirmModal
            visible
            {...pending}
            onClose={() => setPending(null)}
            onConfirm={() => {
              openUrlDirect(pending.url);
              setPending(null);
            }}
          />
        </Suspense>
      ) : null}
    </ExternalLinkConfirmContext>
  );
}
