import { ImagePreviewModal } from '@/chat/window/bubble/preview/ImagePreviewModal';
import type { WindowFlags } from '@/chat/window/model/flags';
import { SUPPORT_WECHAT_QR_URI } from '@/core/web-address';
import { WidePromoCard } from './PromoCard';
import { usePromoCards } from './use-promo-cards';
import styles from './offers.module.css';

/** Promotions on phones, in a row that scrolls sideways. */
export function ChatEmptyPromoStrip({ promotions }: { promotions: WindowFlags['promotions'] }) {
  const { cards, qrPreviewVisible, closeQrPreview } = usePromoCards(promotions, true);
  return cards.length > 0 ? (
    <>
      <div className={styles.strip}>
        {cards.map((config) => (
          <WidePromoCard key={config.id} config={config} />
        ))}
      </div>
      <ImagePreviewModal
        visible={qrPreviewVisible}
        imageUrl={SUPPORT_WECHAT_QR_URI}
        isMobile
        onClose={closeQrPreview}
      />
    </>
  ) : null;
}
