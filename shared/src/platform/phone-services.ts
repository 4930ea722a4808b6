/** What the client asks of a phone's own services. A phone's entry supplies them; tests play them. */

export interface PhoneQuestion {
  title: string;
  message: string;
  cancelText: string;
  confirmText: string;
  /** What is agreed to cannot be taken back. */
  isDestructive?: boolean;
}

interface IosPurchaseRequest {
  /** Always empty: the service opens the order itself. */
  bizOrderNo: '';
  productId: string;
  /** What renews itself, or what is used up. */
  purchaseMode: 'subs' | 'in-app';
  purchaseType: 'member' | 'points';
  memberKey?: string;
  packageCode?: string;
  count?: number;
}

/** The phone's store, which takes payments by its own means. */
export interface IosIapService {
  /** As the store writes it, for as many as are asked for; nothing until the product is loaded. */
  getLocalizedPrice(productId: string, quantity?: number): string | undefined;
  prefetchProducts(productIds: readonly string[]): void;
  /** Some purchase is being completed, whoever began it. */
  readonly isPurchaseInFlight: boolean;
  /** Tells when one of the above has changed. */
  readonly subscribe: (listener: () => void) => () => void;
  /** Both fail when the purchase does not go through; else the event `credit_done` follows. */
  purchaseMember(request: IosPurchaseRequest): Promise<void>;
  purchasePoints(request: IosPurchaseRequest): Promise<void>;
}

export interface NativePhotos {
  /** Asks the user where nobody has asked before. */
  isPermitted(): Promise<boolean>;
  save(picture: { filename: string; base64: string }): Promise<void>;
}

export interface LocalNotice {
  /** A later notice with the same id takes the place of the earlier one. */
  messageID: string;
  title: string;
  content: string;
  extras: Record<string, unknown>;
}

/** The push service's kit for Android. */
export interface NativePushSdk {
  start(options: { appKey: string; channel: string; production: boolean }): void;
  getRegistrationID(): Promise<string | null | undefined>;
  onConnection(listener: (event: { connected: boolean }) => void): void;
  /** Received and opened ones. */
  onNotification(listener: (event: Record<string, unknown>) => void): void;
  onLocalNotification(listener: (event: Record<string, unknown>) => void): void;
  /** The outcome of `setTags`, `setAlias` and `deleteAlias`; 0 is success. */
  onTagAliasResult(listener: (result: { code: number; sequence?: number }) => void): void;
  addLocalNotification(notice: LocalNotice): void;
  removeLocalNotification(messageID: string): void;
  setTags(request: { sequence: number; tags: readonly string[] }): void;
  setAlias(request: { sequence: number; alias: string }): void;
  deleteAlias(request: { sequence: number }): void;
  /** What the user opened to start the client. */
  getLaunchNotification?(): Promise<unknown>;
}

/** Files that an Android phone fetches by itself, outside the client's own store. */
export interface NativeDownloads {
  readonly apiLevel: number;
  /** The device's folder for downloads, without a slash at its end. */
  readonly folder: string;
  /** Before version 33 writing there needs the user's leave. */
  askToWrite(): Promise<boolean>;
  fetch(request: {
    address: string;
    path: string;
    reportEveryMs: number;
    onProgress: (received: number, total: number) => void;
  }): Promise<void>;
  /** Hands the file to whatever the system opens this type with. */
  open(path: string, mimeType: string): Promise<void>;
}
