import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import styles from './purchase.module.css';

interface DialogProps {
  title: string;
  /** False while the payment is being processed. */
  mayClose?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of all App Store dialogs. */
export function AppStoreDialog({ title, mayClose = true, onClose, children }: DialogProps) {
  const isCompact = useIsPhone();
  return (
    <GeneralModal
      visible
      title={title}
      closable={mayClose}
      onClose={onClose}
      fromBottom={isCompact}
      width={420}
      contentPadding={24}
      showButton={false}
      formContent={<div className={styles.content}>{children}</div>}
    />
  );
}

interface PurchaseProps {
  name: string;
  price: string | undefined;
  note: string;
  isSettling: boolean;
  canBuy: boolean;
  onBuy: () => void;
}

/** The product, its price and the button that starts the purchase. */
export const PurchaseOffer = ({ name, price, note, isSettling, canBuy, onBuy }: PurchaseProps) => (
  <>
    <p className={styles.name}>{name}</p>
    <p className={styles.price}>{price ?? '加载 App Store 价格中...'}</p>
    <p className={styles.note}>{note}</p>
    {isSettling ? (
      <LoadingComponent isModal={false} displayText="订单结算中，请稍候…" />
    ) : (
      <Button tone="primary" disabled={!canBuy} onClick={onBuy}>
        确认购买
      </Button>
    )}
  </>
);
