/**
 * What a phone app would offer to the page. The desktop and the web have none of it, so every field may be missing;
 * whoever ships the client on phones gives them once at start.
 */
export interface PhoneServices {
  pickDocuments?: (options: { types: string[]; multiple: boolean }) => Promise<PhoneDocument[] | null>;
  /** Where files for sharing are put, with a trailing slash. */
  cacheDirectory?: () => string | null;
  writeBase64?: (address: string, base64: string) => Promise<void>;
  /** Opens the share sheet; absent where the phone cannot share files. */
  shareFile?: (address: string, options: { mimeType: string; dialogTitle: string }) => Promise<void>;
  clipboard?: ClipboardModule;
}

export interface PhoneDocument {
  uri: string;
  name?: string;
  mimeType?: string;
  file?: File;
}

export interface ClipboardModule {
  setStringAsync?: (text: string) => Promise<unknown>;
}

let services: PhoneServices = {};
export const providePhoneServices = (provided: PhoneServices): void => {
  services = provided;
};
export const phoneServices = (): PhoneServices => services;
