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
export interface NativePush {
  register(): Promise<void>;
  forget(): Promise<void>;
}

export interface NativeServices {
  push?: NativePush;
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
