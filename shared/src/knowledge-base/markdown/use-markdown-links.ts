import { useMemo, useRef, useLayoutEffect } from 'react';
import { ensureExternalUrlScheme, useOpenExternalUrl } from '@/design/controls/external-link';
import { getKnowledgeBaseSourceOrigin } from '../api/source-origin';
import type { KbMarkdownProps } from './props';
import { deliverableSlugOf, isDeliverableRef } from './references';

interface Opens {
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
}

/** Opens what is linked in a text: pages and documents here, web addresses outside, a source where it was read from. */
export function useKbMarkdownLinks(opens: Opens) {
  const openExternalUrl = useOpenExternalUrl();
  const latest = useRef({ ...opens, openExternalUrl });
  useLayoutEffect(() => {
    latest.current = { ...opens, openExternalUrl };
  });
  // Always the same functions: a text is not drawn anew for them.
  return useMemo(() => {
    const openOutside = (url: string) => latest.current.openExternalUrl(ensureExternalUrlScheme(url));
    return {
      onLinkPress: (url, isAsset) => {
        if (!isAsset) return openOutside(url);
        void getKnowledgeBaseSourceOrigin(url).then((origin) => origin && openOutside(origin));
      },
      onPagePress: (path) => {
        if (isDeliverableRef(path)) latest.current.onOpenDeliverable(deliverableSlugOf(path));
        else if (path) latest.current.onOpenPage(path);
      },
    } satisfies Pick<KbMarkdownProps, 'onLinkPress' | 'onPagePress'>;
  }, []);
}
