import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { readWithRetries } from '@/core/http/lost-response';
import { onReturn } from '@/platform/on-return';
import { getMemberRenewalQuote, type MemberRenewalQuote } from '../plans/api';
import { createOrder, getRechargeStatus, type PayType, type Purchase } from './api';

const LOOK_EVERY_MS = 3000;
/** For five minutes; then one that is not shown any more is asked about once a minute. */
const OFTEN_FOR = 100;
const THEN_EACH = 20;
/** Whoever comes back to an open dialog finds a code that can still be paid. */
const RENEW_AFTER_MS = 30 * 60 * 1000;
/** No code can be paid for longer. */
const PAYABLE_MS = 2 * 60 * 60 * 1000;

interface PaymentState {
  /** What is being bought; nothing while the dialog is closed. */
  purchase: Purchase | null;
  /** These two outlast the dialog. */
  payType: PayType;
  agreed: boolean;
  /** What the code to scan holds; nothing while its order is being made. */
  code: string | null;
  /** What the purchase will do to the membership. */
  quote: MemberRenewalQuote | null;
  /** Paid, and the dialog says what came of it. */
  isPaid: boolean;
  /** All that may still be paid. */
  orders: readonly Order[];
}

interface PaymentListeners {
  /** Whatever was paid, at once. */
  onPaid(): void;
  /** The purchase is over. */
  onSuccess(): void;
  onError(text: string): void;
  /** What was paid belongs to a purchase that was left. */
  onPaidUnseen(): void;
}

/** What a restart leaves of an order. */
export type KeptOrder = Pick<Order, 'purchase' | 'since'>;
interface Order {
  /** Which opening of the dialog it belongs to, and which pay type. */
  belongsTo: string;
  opening: number;
  purchase: Purchase;
  no: string;
  content: string;
  since: number;
  /** How many times its turn has come. */
  turns: number;
}

export interface Payment {
  store: StoreApi<PaymentState>;
  /** Opens for a purchase; with null it closes, and what has a code stays watched. */
  open(purchase: Purchase | null): void;
  agree(): void;
  payWith(payType: PayType): void;
  /** Orders by number whose code was shown before a restart: whoever has paid one is not to pay again. */
  takeUp(found: Readonly<Record<string, KeptOrder>>): void;
  stop(): void;
}

const isSame = (one: Purchase | null, other: Purchase | null): boolean =>
  JSON.stringify(one) === JSON.stringify(other);
const isContract = (purchase: Purchase): boolean => purchase.kind === 'member' && purchase.way === 'contract';

/**
 * Payment by a scanned code. An order belongs to one purchase and one pay type, and only the order that is wanted now
 * is shown. Every code that was ever shown may still be paid, so all of them are watched until the end.
 */
export function createPayment(tell: PaymentListeners): Payment {
  const closed = { purchase: null, code: null, quote: null, isPaid: false };
  const store = createStore<PaymentState>(() => ({
    ...closed,
    payType: 'alipay',
    agreed: false,
    orders: [],
  }));
  const { getState: now, setState: set } = store;
  let opening = 0;
  let isOrdering = false;
  let hasStopped = false;
  let timer: ReturnType<typeof setInterval> | undefined;
  let stopRenewing: (() => void) | undefined;

  function wanted(): string | null {
    const { purchase, payType, agreed, isPaid } = now();
    if (!purchase || !agreed || isPaid) return null;
    return `${opening} ${isContract(purchase) ? 'contract' : payType}`;
  }

  async function showWanted(): Promise<void> {
    const belongsTo = wanted();
    const { purchase, payType, orders } = now();
    const known = orders.find((order) => order.belongsTo === belongsTo);
    set({ code: known?.content ?? null });
    if (!purchase || belongsTo === null || known || isOrdering) return;
    isOrdering = true;
    const orderedIn = opening;
    const answer = await createOrder(purchase, payType);
    isOrdering = false;
    if (hasStopped) return;
    if (answer.error === undefined) {
      const { bizOrderNo: no, payBody: content } = answer.data;
      watch([{ belongsTo, opening: orderedIn, purchase, no, content, since: Date.now(), turns: 0 }]);
    } else if (belongsTo === wanted()) {
      return tell.onError(toUserMessage(answer, { fallback: '生成支付订单失败，请稍后重试' }).message);
    }
    // Something else may be wanted by now.
    return showWanted();
  }

  function watch(more: readonly Order[]): void {
    set(({ orders }) => ({ orders: [...orders, ...more] }));
    if (!more.length || timer) return;
    timer = setInterval(lookAround, LOOK_EVERY_MS);
    stopRenewing = onReturn(() => void renewShown());
  }

  function lookAround(): void {
    for (const order of now().orders) {
      order.turns += 1;
      const isShown = order.belongsTo === wanted();
      if (isShown || order.turns <= OFTEN_FOR || order.turns % THEN_EACH === 0) void look(order);
    }
  }

  /** Whoever comes back may have bought the same on another device: what one more payment does, and costs, is said anew. */
  async function renewShown(): Promise<void> {
    const { purchase, quote: before } = now();
    const shown = now().orders.find(({ belongsTo }) => belongsTo === wanted());
    if (!purchase || !shown) return;
    let isOld = Date.now() - shown.since >= RENEW_AFTER_MS;
    if (purchase.kind === 'member') {
      const answer = await getMemberRenewalQuote(purchase.memberKey);
      // Paid by now, it has been quoted as if it were to be paid once more.
      const isOpen = await look(shown);
      if (!now().orders.includes(shown) || shown.belongsTo !== wanted()) return;
      if (isOpen && answer.error === undefined) {
        set({ quote: answer.data });
        isOld ||= before !== null && answer.data.pay_amount !== before.pay_amount;
      } else if (isOld) void readQuote();
    }
    if (!isOld) return;
    shown.belongsTo = '';
    void showWanted();
  }

  /** Whether it is known to be still open. */
  async function look(order: Order): Promise<boolean> {
    const { data, error } = await getRechargeStatus(order.no);
    if (error !== undefined || !now().orders.includes(order)) return false;
    const { status } = data;
    if (status !== 'success' && status !== 'failed') return true;
    const isShown = order.belongsTo === wanted();
    // Whoever has paid, heard nothing and opened the same again wants it once: he must not go on to the next code.
    const isWanted = !now().isPaid && isSame(order.purchase, now().purchase);
    set(({ orders }) => ({ orders: orders.filter((other) => other !== order) }));
    if (!now().orders.length) endWatch();
    if (status === 'failed') {
      if (isShown) tell.onError('支付失败，请稍后重试');
      return false;
    }
    tell.onPaid();
    if (!isWanted) tell.onPaidUnseen();
    // The quote of a later opening tells of one purchase more.
    else if (now().quote && order.opening === opening) set({ isPaid: true });
    else tell.onSuccess();
    return false;
  }

  function endWatch(): void {
    clearInterval(timer);
    timer = undefined;
    stopRenewing?.();
  }

  /** What an upgrade costs falls from day to day: each new code has a price of its own. */
  async function readQuote(): Promise<void> {
    const { purchase } = now();
    if (purchase?.kind !== 'member') return;
    const askedIn = opening;
    const { data, error } = await readWithRetries(() => getMemberRenewalQuote(purchase.memberKey));
    if (error === undefined && askedIn === opening) set({ quote: data });
  }

  function open(purchase: Purchase | null): void {
    if (isSame(purchase, now().purchase)) return;
    opening += 1;
    hasStopped = false;
    set({ ...closed, purchase, ...(purchase && isContract(purchase) ? { payType: 'wechat' } : {}) });
    void readQuote();
    void showWanted();
  }

  return {
    store,
    open,
    agree() {
      set({ agreed: true });
      void showWanted();
    },
    payWith(payType) {
      set({ payType });
      void showWanted();
    },
    takeUp(found) {
      const earlier = Object.entries(found)
        .filter(([no]) => now().orders.every((order) => order.no !== no))
        .map(([no, { purchase, since }]) => {
          const turns = Math.floor((Date.now() - since) / LOOK_EVERY_MS);
          return { belongsTo: '', opening: 0, purchase, no, content: '', since, turns };
        })
        .filter(({ since }) => Date.now() - since < PAYABLE_MS);
      watch(earlier);
      for (const order of earlier) void look(order);
    },
    stop() {
      open(null);
      hasStopped = true;
      set({ orders: [] });
      endWatch();
    },
  };
}
