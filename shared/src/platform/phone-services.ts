/** Interfaces of native phone services. The entry of the phone client provides them; tests use fakes. */

export interface PhoneQuestion {
  title: string;
  message: string;
  cancelText: string;
  confirmText: string;
  /** The action cannot be undone. */
  isDestructive?: boolean;
}

interface IosPurchaseRequest {
  /** Always empty; the service creates the order itself. */
  bizOrderNo: '';
  productId: string;
  /** A subscription or a consumable. */
  purchaseMode: 'subs' | 'in-app';
  purchaseType: 'member' | 'points';
  memberKey?: string;
  packageCode?: string;
  count?: number;
}

/** In-app purchases of iOS. */
export interface IosIapService {
  /** The price as formatted by the store; undefined until the product is loaded. */
  getLocalizedPrice(productId: string, quantity?: number): string | undefined;
  prefetchProducts(productIds: readonly string[]): void;
  /** Whether any purchase is in progress. */
  readonly isPurchaseInFlight: boolean;
  /** Calls the listener when prices or `isPurchaseInFlight` change. */
  readonly subscribe: (listener: () => void) => () => void;
  /** Both functions reject if the purchase fails; after a success, the event `credit_done` follows. */
  purchaseMember(request: IosPurchaseRequest): Promise<void>;
  purchasePoints(request: IosPurchaseRequest): Promise<void>;
}

export interface NativePhotos {
  /** Asks for permission if the user has not decided yet. */
  isPermitted(): Promise<boolean>;
  save(picture: { filename: string; base64: string }): Promise<void>;
}

export interface LocalNotice {
  /** A new notice replaces the previous one with the same id. */
  messageID: string;
  title: string;
  content: string;
  extras: Record<string, unknown>;
}

/** The Android SDK of the push service. */
export interface NativePushSdk {
  start(options: { appKey: string; channel: string; production: boolean }): void;
  getRegistrationID(): Promise<string | null | undefined>;
  onConnection(listener: (event: { connected: boolean }) => void): void;
  /** Called for received and for opened notifications. */
  onNotification(listener: (event: Record<string, unknown>) => void): void;
  onLocalNotification(listener: (event: Record<string, unknown>) => void): void;
  /** The result of `setTags`, `setAlias` and `deleteAlias`; code 0 is success. */
  onTagAliasResult(listener: (result: { code: number; sequence?: number }) => void): void;
  addLocalNotification(notice: LocalNotice): void;
  removeLocalNotification(messageID: string): void;
  setTags(request: { sequence: number; tags: readonly string[] }): void;
  setAlias(request: { sequence: number; alias: string }): void;
  deleteAlias(request: { sequence: number }): void;
  /** The notification that started the client. */
  getLaunchNotification?(): Promise<unknown>;
}

/** Native downloads on Android. */
export interface NativeDownloads {
  readonly apiLevel: number;
  /** The download folder, without a trailing slash. */
  readonly folder: string;
  /** Needed only before API level 33. */
  requestWritePermission(): Promise<boolean>;
  fetch(request: {
    address: string;
    path: string;
    reportEveryMs: number;
    onProgress: (received: number, total: number) => void;
  }): Promise<void>;
  /** Opens the file with the default app of its type. */
  open(path: string, mimeType: string): Promise<void>;
}
