import { useRef, useState } from 'react';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { KbOverview } from '../api/records';
import { editTargetOf, type KbEditRoute } from '../editing/roles';
import { isAssetRef } from '../markdown/references';
import type { KbRoute } from '../view/address';

/** Stored images open like pages but have no text to edit. */
function editRouteOf({ view, pagePath, deliverableSlug }: KbRoute): KbEditRoute | null {
  if (view === 'wiki' && pagePath && !isAssetRef(pagePath))
    return { name: 'wiki', params: { path: pagePath } };
  if (view === 'deliverables' && deliverableSlug)
    return { name: 'deliverables', params: { slug: deliverableSlug } };
  return null;
}

/** State of the panel that edits the open text, and of the button that opens it. */
export function useEditing(kbRoute: KbRoute, overview: KbOverview) {
  const buttonRef = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [isAvailable, setIsAvailable] = useState(true);
  const route = editRouteOf(kbRoute);
  useRoomForPanel(isOpen);
  // The panel closes with the page; its drafts are kept.
  if (isOpen && !route) setIsOpen(false);
  const toggle = () => {
    if (!isOpen) emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
    setIsOpen(!isOpen);
  };
  const isEditable = isAvailable && editTargetOf(route, overview) !== null;
  return {
    buttonRef,
    /** Undefined if the text cannot be edited. */
    toggle: isEditable ? toggle : undefined,
    panel: route && {
      route,
      open: isOpen,
      onOpen: toggle,
      onClose: () => {
        setIsOpen(false);
        buttonRef.current?.focus();
      },
      onUnavailable: () => setIsAvailable(false),
    },
  };
}
