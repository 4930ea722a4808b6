import { useRef, useState } from 'react';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { KbOverview } from '../api/records';
import { roleOfRoute } from '../editing/roles';
import { isAssetRef } from '../markdown/references';
import type { KbEditRoute } from '../editing/props';
import type { KbRoute } from '../view/address';

/** A stored picture is read like a page, but has no words: what is asked for there would change another page. */
function editRouteOf({ view, pagePath, deliverableSlug }: KbRoute): KbEditRoute | null {
  if (view === 'wiki' && pagePath && !isAssetRef(pagePath))
    return { name: 'wiki', params: { path: pagePath } };
  if (view === 'deliverables' && deliverableSlug)
    return { name: 'deliverables', params: { slug: deliverableSlug } };
  return null;
}

/** The panel in which the text on show is changed, and the button that opens it. */
export function useEditing(shown: KbRoute, overview: KbOverview) {
  const entry = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [isAvailable, setIsAvailable] = useState(true);
  const route = editRouteOf(shown);
  useRoomForPanel(isOpen);
  // The next page that is opened begins without it; what was typed there is kept.
  if (isOpen && !route) setIsOpen(false);
  const toggle = () => {
    if (!isOpen) emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
    setIsOpen(!isOpen);
  };
  const isEditable = isAvailable && roleOfRoute(route, overview)?.editable === true;
  return {
    entry,
    /** Nothing where the text cannot be changed. */
    toggle: isEditable ? toggle : undefined,
    panel: route && {
      route,
      open: isOpen,
      onOpen: toggle,
      onClose: () => {
        setIsOpen(false);
        entry.current?.focus();
      },
      onUnavailable: () => setIsAvailable(false),
    },
  };
}
