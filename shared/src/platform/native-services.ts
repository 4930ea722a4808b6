import type {
  NativeDownloads,
  NativePhotos,
  IosIapService,
  NativePushSdk,
  PhoneQuestion,
} from './phone-services';

/**
 * What only a phone or a page with direct access to its host can do. The entry of such a client hands the
 * record in before anything else runs; on the desktop and the web it stays empty.
 */
export interface NativeKeyValueStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, text: string): Promise<void>;
  removeItem(key: string): Promise<void>;
  clear(): Promise<void>;
  getAllKeys(): Promise<readonly string[]>;
}

/** The host's encrypted file of JSON values, already opened with the deployment's key. */
export interface HostFileStore {
  readonly store: Record<string, unknown>;
  has(key: string): boolean;
  get(key: string): unknown;
  set(key: string, value: unknown): void;
  delete(key: string): void;
  clear(): void;
}

export interface HostFiles {
  readText(path: string): Promise<string>;
  writeText(path: string, text: string): Promise<void>;
}

/** Facts that a phone tells about itself; each may be missing or fail. */
export interface NativeDeviceFacts {
  uniqueId?(): Promise<string>;
  brand?(): Promise<string>;
  model?(): Promise<string>;
  systemVersion?(): Promise<string>;
  buildNumber?(): Promise<string>;
  timezone?(): Promise<string>;
  isEmulator?(): Promise<boolean>;
}

/** A phone's push address, tied to whoever is signed in. */
interface NativePush {
  register(): Promise<void>;
  forget(): Promise<void>;
  /** Whether the system lets the client post notices. */
  isPermitted?(): Promise<boolean>;
  /** Opens the system's page about this client's notices. */
  openSettings?(): Promise<void>;
}

interface NativeDocument {
  uri: string;
  name?: string;
  mimeType?: string;
  file?: File;
}

export interface ClipboardModule {
  setStringAsync?: (text: string) => Promise<unknown>;
}

export interface EventSubscription {
  remove(): void;
}
interface DeviceEventEmitter {
  emit(name: string, payload: unknown): void;
  addListener(name: string, handler: (payload: never) => void): EventSubscription;
}

export interface NativeServices {
  /** Carries the client's events where there is no window for them. */
  events?: DeviceEventEmitter;
  pickDocuments?: (options: { types: string[]; multiple: boolean }) => Promise<NativeDocument[] | null>;
  /** Where files for sharing are put, with a trailing slash. */
  cacheDirectory?: () => string | null;
  writeBase64?: (address: string, base64: string) => Promise<void>;
  /** Opens the share sheet; absent where the phone cannot share files. */
  shareFile?: (address: string, options: { mimeType: string; dialogTitle: string }) => Promise<void>;
  clipboard?: ClipboardModule;
  push?: NativePush;
  pushSdk?: NativePushSdk;
  purchases?: IosIapService;
  /** The phone app's own sheet with the membership centre. */
  openMobileCreditModal?: () => void;
  photos?: NativePhotos;
  downloads?: NativeDownloads;
  /** Hands an address to the system, also those of other applications. */
  openAddress?: (address: string) => Promise<void>;
  /** The Android phone's back key, until the way to stop is called. It is consumed. */
  followBackKey?: (listener: () => void) => () => void;
  /** Binds the phone's own WeChat to the signed-in account. */
  bindWechat?: () => Promise<void>;
  /** Screens that only the phone's own stack has. */
  outreachScreens?: { openMessageCenter(): void; openAccounts(): void };
  /** The system's own question; answers whether the user agreed. */
  ask?: (question: PhoneQuestion) => Promise<boolean>;
  store?: NativeKeyValueStore;
  device?: NativeDeviceFacts;
  /** Opens the store of this name; only a page that reaches host modules can. */
  openFileStore?(name: string): HostFileStore;
  files?: HostFiles;
}

let services: NativeServices = {};
export const setNativeServices = (next: NativeServices): void => {
  services = next;
};
export const nativeServices = (): NativeServices => services;
