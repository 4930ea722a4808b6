import { useEffect, useState, type ReactNode } from 'react';
import { useStore } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { persistDrafts } from '@/core/storage/persist-drafts';
import { Button } from '@/design/controls/button';
import { LoadingComponent } from '@/design/controls/loading';
import { DialogClose, GeneralModal } from '@/design/controls/modal';
import { QRCode } from '@/design/controls/qr-code/QRCode';
import { SegmentedControl } from '@/design/controls/segments';
import { AlipayMark, WechatMark } from '@/design/icons-product';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { formatCount } from '@/platform/format-count';
import { useStableFunctions } from '@/platform/stable';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { refreshAfterPayment } from '../membership-page';
import type { MemberRenewalQuote } from '../plans/api';
import { useCreditContext, useCreditStore } from '../store';
import type { PayType, Purchase } from './api';
import { createPayment, type StoredOrder, type Payment } from './create-payment';
import styles from './payment.module.css';
import { paidText, paymentTips, renewalTips } from './texts';

interface Props {
  /** Opens the dialog. Keep the component mounted while closed, as codes shown before may still be paid. */
  purchase: Purchase | null;
  /** The price in yuan, until the service returns the amount to pay. */
  amount: number;
  onClose: () => void;
  /** Called before the agreement opens, which is a separate page. */
  onReadAgreement: () => void;
  /** Called when the purchase is paid and the user has seen it. */
  onSuccess: () => void;
  /** Called with an error text; the dialog must then be closed. */
  onError: (text: string) => void;
}

const payTypeSegment = (value: PayType, text: string, mark: ReactNode) => ({
  value,
  accessibilityLabel: text,
  label: (
    <span className={styles.method}>
      {mark}
      {text}
    </span>
  ),
});
const PAY_TYPES = [
  payTypeSegment('alipay', '支付宝', <AlipayMark size={18} color="currentColor" />),
  payTypeSegment('wechat', '微信支付', <WechatMark size={18} color="currentColor" />),
];

/** Makes all screens refresh points and membership. */
const notifyPointsChange = () => emitCrossPlatformEvent('credit_done');

const persistOrders = ({ store, watchStored }: Payment, userId: string) =>
  persistDrafts<StoredOrder>({
    prefix: `order_${userId}_`,
    restore: watchStored,
    read: () =>
      Object.fromEntries(store.getState().orders.map(({ no, purchase, since }) => [no, { purchase, since }])),
    subscribe: store.subscribe,
  }).stop;

/** Pays for points or a membership with a code that the user scans. */
export function CreditQrcodeModal({ purchase, amount, onClose, onReadAgreement, onSuccess, onError }: Props) {
  const credit = useCreditStore();
  const listeners = useStableFunctions({
    onPaid() {
      notifyPointsChange();
      // The points may arrive some seconds after the payment.
      refreshAfterPayment(credit);
    },
    onSuccess() {
      showGlobalToast('支付成功', 'success');
      onSuccess();
    },
    onError,
    onEarlierPaid: () => showGlobalToast('刚才的订单已支付成功', 'success'),
  });
  const [payment] = useState(() => createPayment(listeners));
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // Must run before the payment stops, to store the orders that it watches.
  useEffect(() => (userId ? persistOrders(payment, userId) : undefined), [payment, userId]);
  useEffect(() => payment.open(purchase), [payment, purchase]);
  useEffect(
    () => () => {
      // The code may still be paid, but is no longer watched.
      if (payment.store.getState().orders.length) refreshAfterPayment(credit);
      payment.stop();
    },
    [payment, credit],
  );
  const { quote, isPaid } = useStore(payment.store);
  // Only memberships have a quote. After buying points the dialog closes at once.
  const paidQuote = isPaid ? quote : null;
  // The purchase is paid, however the dialog is closed.
  const leave = paidQuote ? onSuccess : onClose;
  return (
    <GeneralModal
      visible={purchase !== null}
      onClose={leave}
      accessibilityLabel={paidQuote ? '支付成功' : '扫码支付'}
      showButton={false}
      contentPadding={0}
      width={420}
      formContent={
        paidQuote ? (
          <Result quote={paidQuote} onConfirm={leave} />
        ) : (
          <PaymentForm
            payment={payment}
            amount={amount}
            onClose={onClose}
            onReadAgreement={onReadAgreement}
          />
        )
      }
    />
  );
}

const Result = ({ quote, onConfirm }: { quote: MemberRenewalQuote; onConfirm: () => void }) => (
  <div className={styles.panel}>
    <h2 className={styles.done}>支付成功</h2>
    {typeof quote.grant_points === 'number' ? (
      <p>小鱼干 +{formatCount(quote.grant_points)} 已到账。</p>
    ) : null}
    <p>{paidText(quote)}</p>
    <Button tone="primary" onClick={onConfirm}>
      确定
    </Button>
  </div>
);

type PaymentFormProps = Pick<Props, 'amount' | 'onClose' | 'onReadAgreement'> & { payment: Payment };

function PaymentForm({ payment, amount, onClose, onReadAgreement }: PaymentFormProps) {
  const { purchase, payType, agreed, code, quote } = useStore(payment.store);
  const isMembership = purchase?.kind === 'member';
  const isContract = isMembership && purchase.way === 'contract';
  const renewal = useCreditContext((state) => state.wechatSubscription);
  return (
    <div className={styles.panel}>
      <header className={styles.head}>
        <h2>
          扫码支付 <b>{formatCount(quote?.pay_amount ?? amount)}</b> 元
        </h2>
        <DialogClose onClick={onClose} />
      </header>
      {isContract ? null : (
        <SegmentedControl
          label="支付方式"
          fills
          className={styles.methods}
          segments={PAY_TYPES}
          value={payType}
          onChange={payment.setPayType}
        />
      )}
      {agreed ? (
        <div className={styles.code}>
          {code === null ? (
            <LoadingComponent isModal={false} displayText="正在生成订单..." />
          ) : (
            <>
              <QRCode value={code} size={160} />
              <p>请使用{payType === 'wechat' ? '微信' : '支付宝'}扫码完成支付</p>
            </>
          )}
        </div>
      ) : (
        <div className={styles.code}>
          <p className={styles.agreement}>
            请先阅读并同意
            <Agreement onRead={onReadAgreement} />
            后再进行支付
          </p>
          <Button tone="primary" onClick={payment.agree}>
            同意并支付
          </Button>
        </div>
      )}
      {isMembership ? (
        <ul className={styles.tips}>
          {[...paymentTips(quote), ...renewalTips(renewal)].map(({ sign, text }) => (
            <li key={text}>
              <span aria-hidden>{sign}</span>
              {text}
            </li>
          ))}
        </ul>
      ) : null}
      {agreed ? (
        <p className={styles.last}>
          您已阅读并同意
          <Agreement onRead={onReadAgreement} />
        </p>
      ) : null}
    </div>
  );
}

const Agreement = ({ onRead }: { onRead: () => void }) => (
  <button
    type="button"
    className={styles.link}
    onClick={() => {
      onRead();
      navigation.navigate(NAVIGATION_ROUTES.PAID_AGGREMENT);
    }}
  >
    《 “澜策” 付费服务协议 》
  </button>
);
