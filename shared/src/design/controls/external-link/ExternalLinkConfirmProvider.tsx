import { laterPart } from '@/platform/later-part';
import { useMemo, useState, type ReactNode } from 'react';
import { ensureExternalUrlScheme, openUrlDirect, shouldConfirmExternalUrl } from './address';
import { ExternalLinkConfirmContext, type OpenExternalUrl } from './context';

const ExternalLinkConfirmModal = laterPart(
  async () => (await import('./ExternalLinkConfirmModal')).ExternalLinkConfirmModal,
);

interface Pending {
  url: string;
  unreachable: boolean;
  showLinkHints: boolean;
}

/** Shows a confirmation before an external address opens. Mounted once, around all screens. */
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
        <ExternalLinkConfirmModal
          visible
          {...pending}
          onClose={() => setPending(null)}
          onConfirm={() => {
            openUrlDirect(pending.url);
            setPending(null);
          }}
        />
      ) : null}
    </ExternalLinkConfirmContext>
  );
}
