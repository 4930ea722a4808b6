import type {
  NativeDownloads,
  NativePhotos,
  IosIapService,
  NativePushSdk,
  PhoneQuestion,
} from './phone-services';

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

/** Device information of phones; every function may be missing or fail. */
export interface NativeDeviceFacts {
  uniqueId?(): Promise<string>;
  brand?(): Promise<string>;
  model?(): Promise<string>;
  systemVersion?(): Promise<string>;
  buildNumber?(): Promise<string>;
  timezone?(): Promise<string>;
  isEmulator?(): Promise<boolean>;
}

/** Registration for push notifications of the signed-in user. */
interface NativePush {
  register(): Promise<void>;
  forget(): Promise<void>;
  /** Whether the system allows notifications. */
  isPermitted?(): Promise<boolean>;
  /** Opens the notification settings of the system. */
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

/**
 * Services that only phones, or pages with direct access to their host, provide. The entry of such a client sets them
 * at startup; on the desktop and the web they are empty.
 */
export interface NativeServices {
  /** Transports events on platforms without a `window`. */
  events?: DeviceEventEmitter;
  pickDocuments?: (options: { types: string[]; multiple: boolean }) => Promise<NativeDocument[] | null>;
  /** The directory for shared files, with a trailing slash. */
  cacheDirectory?: () => string | null;
  writeBase64?: (address: string, base64: string) => Promise<void>;
  /** Opens the share sheet; undefined if the phone cannot share files. */
  shareFile?: (address: string, options: { mimeType: string; dialogTitle: string }) => Promise<void>;
  clipboard?: ClipboardModule;
  push?: NativePush;
  pushSdk?: NativePushSdk;
  purchases?: IosIapService;
  /** Opens the native sheet of the membership centre. */
  openMobileCreditModal?: () => void;
  photos?: NativePhotos;
  downloads?: NativeDownloads;
  /** Opens an address with the system, including those of other apps. */
  openAddress?: (address: string) => Promise<void>;
  /** Handles the Android back key; returns the function to unsubscribe. The default action is prevented. */
  onBackKey?: (listener: () => void) => () => void;
  /** Binds the WeChat account of the phone to the signed-in user. */
  bindWechat?: () => Promise<void>;
  /** Native screens of the phone app. */
  outreachScreens?: { openMessageCenter(): void; openAccounts(): void };
  /** Shows a native confirmation dialog; resolves to whether the user agreed. */
  ask?: (question: PhoneQuestion) => Promise<boolean>;
  store?: NativeKeyValueStore;
  device?: NativeDeviceFacts;
  /** Opens a store by name; available only to pages with access to host modules. */
  openFileStore?(name: string): HostFileStore;
  files?: HostFiles;
}

let services: NativeServices = {};
export const setNativeServices = (next: NativeServices): void => {
  services = next;
};
export const nativeServices = (): NativeServices => services;
