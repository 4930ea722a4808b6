import { lazyPart } from '@/platform/lazy-part';
import { MobileChatSessionHeaderActions } from '@/shell/slots';

MobileChatSessionHeaderActions.fill(
  lazyPart(
    async () =>
      (await import('./window/phone/MobileChatSessionHeaderActions')).MobileChatSessionHeaderActions,
  ),
);
