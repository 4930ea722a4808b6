import { EmbeddedChat } from '@/conversation/slots';
import { CustomsReport } from '@/knowledge-base/library/slots';
import { laterPart } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { TradeRecords } from '@/prospects/profile/slots';
import { MobileChatSessionHeaderActions, UrlPreviewOverlay } from '@/shell/slots';
import { WalkitQuoteStep } from '@/prospects/card/slots';
import { ChatCardActionCardWithWalkit } from './cards/results/slots';
import { PromoStrip } from './landing/slots';
import { CasePreview, ChatOffers, LinkPreview } from './window/slots';

// Slots are places in screens of other folders, which must not import these components.

MobileChatSessionHeaderActions.fill(
  lazyPart(
    async () =>
      (await import('./window/phone/MobileChatSessionHeaderActions')).MobileChatSessionHeaderActions,
  ),
);

EmbeddedChat.fill(lazyPart(async () => (await import('./window/embedded/EmbeddedChat')).EmbeddedChat));

TradeRecords.fill(lazyPart(async () => (await import('./cards/customs/TendataRounds')).TendataRounds));

CustomsReport.fill(
  lazyPart(async () => (await import('./cards/customs/report/TendataViewer')).TendataViewer),
);

ChatOffers.fill(laterPart(async () => (await import('./landing/offers/Offers')).Offers));
PromoStrip.fill(
  lazyPart(async () => (await import('./landing/offers/ChatEmptyPromoStrip')).ChatEmptyPromoStrip),
);
CasePreview.fill(
  lazyPart(
    async () => (await import('./landing/previews/ChatEmptyCasePreviewOverlay')).ChatEmptyCasePreviewOverlay,
  ),
);
const WebPagePreview = lazyPart(
  async () => (await import('./landing/previews/ChatEmptyUrlPreviewOverlay')).ChatEmptyUrlPreviewOverlay,
);
LinkPreview.fill(WebPagePreview);
UrlPreviewOverlay.fill(WebPagePreview);

ChatCardActionCardWithWalkit.fill(lazyPart(async () => (await import('./landing/tour/Guide')).ListStep));
WalkitQuoteStep.fill(lazyPart(async () => (await import('./landing/tour/Guide')).WalkitQuoteStepActive));
