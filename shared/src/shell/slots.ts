import { defineSlot } from '@/platform/slots';

/** Places in the shell that the chat, which stands above it, fills. */

interface UrlPreviewOverlayProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose: () => void;
}
/** A page of the web site inside the client. */
export const UrlPreviewOverlay = defineSlot<UrlPreviewOverlayProps>('UrlPreviewOverlay');

/** What the open chat offers in the header of a phone-wide page. */
export const MobileChatSessionHeaderActions = defineSlot<{ variant: 'inline' }>(
  'MobileChatSessionHeaderActions',
);
