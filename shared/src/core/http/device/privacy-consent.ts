import { isNativeMobile } from '@/platform/platform';
import { nativeServices } from '@/platform/native-services';

/**
 * Whether a phone may send its permanent id. Desktop and web need no consent. The entry of a phone client, which is not part of
 * this repository, loads the stored consent and registers what waits for it.
 */
type PrivacyConsent = 'accepted' | 'rejected' | null;

const AGREED_TO_TERMS_STORAGE_KEY = '@sable-wren/agreed-to-terms';
const PRIVACY_CONSENT_STORAGE_KEY = '@sable-wren/privacy-consent';

let consent: PrivacyConsent = null;
const acceptanceListeners = new Set<() => Promise<void> | void>();

const isPrivacyConsentRequired = (): boolean => isNativeMobile();

export async function loadPrivacyConsentCache(): Promise<PrivacyConsent> {
  consent = isPrivacyConsentRequired() ? await readConsent().catch(() => null) : 'accepted';
  return consent;
}

async function readConsent(): Promise<PrivacyConsent> {
  const { store } = nativeServices();
  if ((await store?.getItem(AGREED_TO_TERMS_STORAGE_KEY)) === 'true') return 'accepted';
  const stored = await store?.getItem(PRIVACY_CONSENT_STORAGE_KEY);
  return stored === 'accepted' || stored === 'rejected' ? stored : null;
}

export const hasPrivacyConsentAccepted = (): boolean => !isPrivacyConsentRequired() || consent === 'accepted';

export const markPrivacyConsentAcceptedInMemory = (): void => {
  consent = 'accepted';
};

export async function setPrivacyConsentAccepted(): Promise<void> {
  consent = 'accepted';
  if (!isPrivacyConsentRequired()) return;
  const { store } = nativeServices();
  await store?.setItem(AGREED_TO_TERMS_STORAGE_KEY, 'true');
  await store?.setItem(PRIVACY_CONSENT_STORAGE_KEY, 'accepted');
}

export async function clearPrivacyConsent(): Promise<void> {
  if (!isPrivacyConsentRequired()) return;
  const { store } = nativeServices();
  await store?.removeItem(AGREED_TO_TERMS_STORAGE_KEY);
  await store?.removeItem(PRIVACY_CONSENT_STORAGE_KEY);
  consent = null;
}

export const onPrivacyConsentAccepted = (listener: () => Promise<void> | void): (() => void) => {
  acceptanceListeners.add(listener);
  return () => void acceptanceListeners.delete(listener);
};

export async function runPrivacyConsentAcceptedListeners(): Promise<void> {
  await Promise.all([...acceptanceListeners].map(async (listener) => listener()));
}
