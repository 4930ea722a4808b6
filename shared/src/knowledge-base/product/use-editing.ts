import { useRef, useState } from 'react';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { KbOverview } from '../api/records';
import { roleOfRoute } from '../editing/roles';
import type { KbRoute } from '../view/address';

/** State of the panel that edits the open text, and of the button that opens it. */
export function useEditing(route: KbRoute, overview: KbOverview) {
  const buttonRef = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [isAvailable, setIsAvailable] = useState(true);
  const target = roleOfRoute(route, overview);
  useRoomForPanel(isOpen);
  // The panel closes with the page; its drafts are kept. While a document is written again, it is only hidden.
  if (isOpen && !route.pagePath && !route.deliverableSlug) setIsOpen(false);
  const toggle = () => {
    if (!isOpen) emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
    setIsOpen(!isOpen);
  };
  return {
    buttonRef,
    /** Undefined if the text cannot be edited. */
    toggle: target && isAvailable ? toggle : undefined,
    panel: target && {
      target,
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
