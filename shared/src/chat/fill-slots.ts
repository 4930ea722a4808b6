import { EmbeddedChat } from '@/conversation/slots';
import { CustomsReport } from '@/knowledge-base/library/slots';
import { lazyPart } from '@/platform/lazy-part';
import { TradeRecords } from '@/prospects/profile/slots';
import { MobileChatSessionHeaderActions, UrlPreviewOverlay } from '@/shell/slots';
import { WalkitQuoteStep } from '@/prospects/card/slots';
import { ChatCardActionCardWithWalkit } from './cards/results/slots';

MobileChatSessionHeaderActions.fill(
  lazyPart(
    async () =>
      (await import('./window/phone/MobileChatSessionHeaderActions')).MobileChatSessionHeaderActions,
  ),
);

EmbeddedChat.fill(lazyPart(async () => (await import('./window/embedded/EmbeddedChat')).EmbeddedChat));

TradeRecords.fill(
  lazyPart(async () => (await import('./cards/customs/TendataRecordAction')).TendataRecordAction),
);

CustomsReport.fill(
  lazyPart(async () => (await import('./cards/customs/report/TendataViewer')).TendataViewer),
);

UrlPreviewOverlay.fill(
  lazyPart(
    async () => (await import('./landing/previews/ChatEmptyUrlPreviewOverlay')).ChatEmptyUrlPreviewOverlay,
  ),
);

ChatCardActionCardWithWalkit.fill(lazyPart(async () => (await import('./landing/tour/Guide')).ListStep));
WalkitQuoteStep.fill(lazyPart(async () => (await import('./landing/tour/Guide')).WalkitQuoteStepActive));
