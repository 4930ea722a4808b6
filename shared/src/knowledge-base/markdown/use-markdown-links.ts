import { useMemo, useRef, useLayoutEffect } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { getKnowledgeBaseSourceOrigin } from '../api/source-origin';
import type { KbMarkdownProps } from './props';
import type { PageOpeners } from '../view/navigate';
import { deliverableSlugOf, isDeliverableRef } from './references';

/** Opens the links of a text: pages and documents in the client, web addresses and the origins of sources outside. */
export function useKbMarkdownLinks(openers: PageOpeners) {
  const openExternalUrl = useOpenExternalUrl();
  const latest = useRef({ ...openers, openExternalUrl });
  useLayoutEffect(() => {
    latest.current = { ...openers, openExternalUrl };
  });
  // Stable functions, because `KbMarkdown` is memoized.
  return useMemo(() => {
    const openOutside = (url: string) => latest.current.openExternalUrl(url);
    return {
      onLinkPress: (url, isAsset) => {
        if (!isAsset) return openOutside(url);
        void getKnowledgeBaseSourceOrigin(url).then((origin) => origin && openOutside(origin));
      },
      onPagePress: (path) => {
        if (isDeliverableRef(path)) latest.current.onOpenDeliverable(deliverableSlugOf(path));
        else latest.current.onOpenPage(path);
      },
    } satisfies Pick<KbMarkdownProps, 'onLinkPress' | 'onPagePress'>;
  }, []);
}
