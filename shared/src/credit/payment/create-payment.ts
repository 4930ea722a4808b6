import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { readWithRetries } from '@/core/http/lost-response';
import { onReturn } from '@/platform/on-return';
import { getMemberRenewalQuote, type MemberRenewalQuote } from '../plans/api';
import { createOrder, getRechargeStatus, type PayType, type Purchase } from './api';

const POLL_INTERVAL_MS = 3000;
/** An order is polled at each interval for about five minutes after its code was last visible, then once a minute. */
const FREQUENT_POLLS = 100;
const RARE_POLL_EVERY = 20;
/** When the user returns to an open dialog, older codes are replaced, as they may expire. */
const REPLACE_AFTER_MS = 30 * 60 * 1000;
/** Codes expire after this time. */
const PAYABLE_MS = 2 * 60 * 60 * 1000;

interface PaymentState {
  /** The current purchase; null while the dialog is closed. */
  purchase: Purchase | null;
  /** These two values stay when the dialog closes. */
  payType: PayType;
  agreed: boolean;
  /** The content of the payment code; null while the order is being created. */
  code: string | null;
  /** The effect of the purchase on the membership. */
  quote: MemberRenewalQuote | null;
  /** Whether the purchase is paid and the dialog shows the result. */
  isPaid: boolean;
  /** All orders that are neither paid nor failed. */
  orders: readonly Order[];
}

interface PaymentListeners {
  /** Called immediately for every paid order. */
  onPaid(): void;
  /** Called when the current purchase is complete. */
  onSuccess(): void;
  onError(text: string): void;
  /** Called when an order of an earlier purchase was paid. */
  onEarlierPaid(): void;
}

/** The part of an order that is stored until the membership centre opens again. */
export type StoredOrder = Pick<Order, 'purchase' | 'since'>;
interface Order {
  /** The value of `getSelection` for which the order was created; empty if its code must not be shown again. */
  selection: string;
  /** The value of the counter `opening` at the time of creation; 0 for stored orders. */
  opening: number;
  purchase: Purchase;
  /** The order number. */
  no: string;
  /** The content of the payment code. */
  content: string;
  /** The time of creation. */
  since: number;
  /** The number of polling intervals since its code was last visible. */
  hiddenFor: number;
}

export interface Payment {
  store: StoreApi<PaymentState>;
  /** Starts a purchase, or closes it with null. Existing orders are still watched. */
  open(purchase: Purchase | null): void;
  agree(): void;
  setPayType(payType: PayType): void;
  /** Watches orders from before a restart or from an earlier visit, so that the user does not pay twice. */
  watchStored(storedOrders: Readonly<Record<string, StoredOrder>>): void;
  stop(): void;
}

const isSame = (one: Purchase | null, other: Purchase | null): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/**
 * Payment with a scanned code. An order belongs to one purchase and one pay type, and only the code for the current
 * selection is visible. All earlier codes may still be paid, so their orders are watched until they end.
 */
export function createPayment(listeners: PaymentListeners): Payment {
  const closed = { purchase: null, code: null, quote: null, isPaid: false };
  const store = createStore<PaymentState>(() => ({
    ...closed,
    payType: 'alipay',
    agreed: false,
    orders: [],
  }));
  const { getState: get, setState: set } = store;
  /** Counts the purchases that were started or closed, to recognize responses and orders of earlier ones. */
  let opening = 0;
  let isOrdering = false;
  let hasStopped = false;
  let timer: ReturnType<typeof setInterval> | undefined;
  let removeReturnListener: (() => void) | undefined;

  /** Identifies the current purchase and pay type; null if no code should be visible. */
  function getSelection(): string | null {
    const { purchase, payType, agreed, isPaid } = get();
    if (!purchase || !agreed || isPaid) return null;
    return `${opening} ${payType}`;
  }

  /** Shows the code for the current selection; creates its order if there is none. */
  async function showSelectedCode(): Promise<void> {
    const selection = getSelection();
    const { purchase, payType, orders } = get();
    const existingOrder = orders.find((order) => order.selection === selection);
    set({ code: existingOrder?.content ?? null });
    if (!purchase || selection === null || existingOrder || isOrdering) return;
    isOrdering = true;
    const orderedIn = opening;
    const response = await createOrder(purchase, payType);
    isOrdering = false;
    if (hasStopped) return;
    if (response.error === undefined) {
      const { bizOrderNo: no, payBody: content } = response.data;
      watch([{ selection, opening: orderedIn, purchase, no, content, since: Date.now(), hiddenFor: 0 }]);
    } else if (selection === getSelection()) {
      return listeners.onError(toUserMessage(response, { fallback: '生成支付订单失败，请稍后重试' }).message);
    }
    // The selection may have changed meanwhile.
    return showSelectedCode();
  }

  function watch(newOrders: readonly Order[]): void {
    set(({ orders }) => ({ orders: [...orders, ...newOrders] }));
    if (!newOrders.length || timer) return;
    timer = setInterval(pollOrders, POLL_INTERVAL_MS);
    removeReturnListener = onReturn(() => void refreshVisibleOrder());
  }

  function pollOrders(): void {
    for (const order of get().orders) {
      const isShown = order.selection === getSelection();
      order.hiddenFor = isShown ? 0 : order.hiddenFor + 1;
      if (order.hiddenFor <= FREQUENT_POLLS || order.hiddenFor % RARE_POLL_EVERY === 0) void pollOrder(order);
    }
  }

  /** Runs when the user returns. The same may have been bought on another device, so quote and price are refreshed. */
  async function refreshVisibleOrder(): Promise<void> {
    const { purchase, quote: previousQuote } = get();
    const visibleOrder = get().orders.find(({ selection }) => selection === getSelection());
    if (!purchase || !visibleOrder) return;
    let mustReplace = Date.now() - visibleOrder.since >= REPLACE_AFTER_MS;
    if (purchase.kind === 'member') {
      const response = await getMemberRenewalQuote(purchase.memberKey);
      // If the order was paid meanwhile, the quote already includes a further purchase.
      const isOpen = await pollOrder(visibleOrder);
      if (!get().orders.includes(visibleOrder) || visibleOrder.selection !== getSelection()) return;
      if (isOpen && response.error === undefined) {
        set({ quote: response.data });
        // The code contains the old price.
        mustReplace ||= previousQuote !== null && response.data.pay_amount !== previousQuote.pay_amount;
      } else if (mustReplace) void readQuote();
    }
    if (!mustReplace) return;
    // The code of the other pay type is replaced too. The old orders are still watched.
    for (const order of get().orders) order.selection = '';
    void showSelectedCode();
  }

  /** Polls an order. Returns whether it is confirmed to be pending. */
  async function pollOrder(order: Order): Promise<boolean> {
    const { data, error } = await getRechargeStatus(order.no);
    if (error !== undefined || !get().orders.includes(order)) return false;
    const { status } = data;
    if (status !== 'success' && status !== 'failed') return true;
    const isShown = order.selection === getSelection();
    // The user may have paid, seen no result and opened the same purchase again: that payment completes it, so that
    // they do not pay twice.
    const completesPurchase = !get().isPaid && isSame(order.purchase, get().purchase);
    set(({ orders }) => ({ orders: orders.filter((other) => other !== order) }));
    if (!get().orders.length) stopWatching();
    if (status === 'failed') {
      if (isShown) listeners.onError('支付失败，请稍后重试');
      return false;
    }
    listeners.onPaid();
    if (!completesPurchase) listeners.onEarlierPaid();
    // The quote of a later opening already includes a further purchase.
    else if (get().quote && order.opening === opening) set({ isPaid: true });
    else listeners.onSuccess();
    return false;
  }

  function stopWatching(): void {
    clearInterval(timer);
    timer = undefined;
    removeReturnListener?.();
  }

  /** Runs whenever the dialog opens or an old code is replaced, as the price of an upgrade falls daily. */
  async function readQuote(): Promise<void> {
    const { purchase } = get();
    if (purchase?.kind !== 'member') return;
    const requestedIn = opening;
    const { data, error } = await readWithRetries(() => getMemberRenewalQuote(purchase.memberKey));
    if (error === undefined && requestedIn === opening) set({ quote: data });
  }

  function open(purchase: Purchase | null): void {
    if (isSame(purchase, get().purchase)) return;
    opening += 1;
    hasStopped = false;
    const isContract = purchase?.kind === 'member' && purchase.way === 'contract';
    set({ ...closed, purchase, ...(isContract && { payType: 'wechat' }) });
    void readQuote();
    void showSelectedCode();
  }

  return {
    store,
    open,
    agree() {
      set({ agreed: true });
      void showSelectedCode();
    },
    setPayType(payType) {
      set({ payType });
      void showSelectedCode();
    },
    watchStored(storedOrders) {
      const earlierOrders = Object.entries(storedOrders)
        .filter(([no]) => get().orders.every((order) => order.no !== no))
        .map(([no, { purchase, since }]) => {
          return { selection: '', opening: 0, purchase, no, content: '', since, hiddenFor: 0 };
        })
        .filter(({ since }) => Date.now() - since < PAYABLE_MS);
      watch(earlierOrders);
      for (const order of earlierOrders) void pollOrder(order);
    },
    stop() {
      open(null);
      hasStopped = true;
      set({ orders: [] });
      stopWatching();
    },
  };
}
