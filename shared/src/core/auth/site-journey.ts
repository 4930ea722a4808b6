import { randomUuid } from '../random-id';
import type { AuthData } from '../session/auth-data';
import { isHandoffSessionActive } from '../session/handoff-record';
import { getEnvVar } from '../settings';
import { pageStore } from '../storage/page-stores';

/**
 * Reports to the service which visitor of its web site has signed in. Only on localhost and the development
 * host (`canRecordWebsiteJourney`); the packaged client never reports anything.
 */

type SiteJourneyEventName = 'account_linked' | 'login_success';

/** The event that reports a visit. */
interface SiteJourneyEvent {
  event_id: string;
  session_id: unknown;
  visitor_key: string;
  event_name: SiteJourneyEventName;
  page_id: string;
  occurred_at: string;
  /** The page or campaign from which the visitor came. */
  properties: unknown;
  signup_proof?: string;
}

const VISITOR_KEY = 'vostrel.website.visitor';
const FIRST_TOUCH_KEY = 'vostrel.website.first-touch';
const JOURNEY_KEY = 'site_journey_session';
/** A text of the service which proves that a sign-up started on the web site. */
const SIGNUP_PROOF_KEY = 'site_journey_signup_proof';
const MAX_PROOF_LENGTH = 512;

const isLoopback = (host: string): boolean => ['localhost', '127.0.0.1', '[::1]'].includes(host);
const isDevelopmentHost = (host: string): boolean =>
  host !== '' && host === getEnvVar('SITE_DEVELOPMENT_HOST');

export function canRecordWebsiteJourney(): boolean {
  if (typeof window === 'undefined') return false;
  const { hostname } = window.location;
  return isLoopback(hostname) || isDevelopmentHost(hostname);
}

export function rememberWebsiteSignupProof(proof: unknown): void {
  if (typeof proof !== 'string' || !proof || proof.length > MAX_PROOF_LENGTH) return;
  if (!canRecordWebsiteJourney()) return;
  try {
    const store = pageStore('localStorage');
    if (store?.getItem(VISITOR_KEY)) store.setItem(SIGNUP_PROOF_KEY, proof);
  } catch {
    // Without storage, the sign-up is not counted.
  }
}

/** Returns the normalised page path, or "/" for unusual ones. */
export function journeyPageId(path: string): string {
  const page = path.replace(/(?:\.html|\/)+$/, '') || '/';
  return /^\/[a-z0-9_/-]{0,100}$/.test(page) ? page : '/';
}

/** Returns the service's address if it belongs to this site; the token must not be sent anywhere else. */
function serviceAddress(): string | null {
  const setting = getEnvVar('SSE_BASE_URL');
  if (!setting) return null;
  const { hostname, origin } = window.location;
  const service = new URL(setting, origin);
  const isOwn = isLoopback(hostname) ? isLoopback(service.hostname) : service.origin === origin;
  return isOwn ? setting : null;
}

const readRecord = (store: Storage | null, key: string): Record<string, unknown> | null =>
  JSON.parse(store?.getItem(key) ?? 'null') as Record<string, unknown> | null;

async function record(data: AuthData, eventName: SiteJourneyEventName): Promise<void> {
  if (isHandoffSessionActive() || !canRecordWebsiteJourney()) return;
  const persistent = pageStore('localStorage');
  const session = pageStore('sessionStorage');
  const visitor = readRecord(persistent, VISITOR_KEY)?.['id'];
  const base = serviceAddress();
  if (typeof visitor !== 'string' || !visitor || !base || !data.accessToken) return;
  const reportedKey = `site_journey_account:${visitor}:${data.userId}`;
  const proof = persistent?.getItem(SIGNUP_PROOF_KEY) || session?.getItem(SIGNUP_PROOF_KEY);
  if (eventName === 'account_linked' && persistent?.getItem(reportedKey) && !proof) return;
  const event: SiteJourneyEvent = {
    event_id: randomUuid(),
    session_id: readRecord(session, JOURNEY_KEY)?.['id'] || randomUuid(),
    visitor_key: visitor,
    event_name: eventName,
    page_id: journeyPageId(window.location.pathname),
    occurred_at: new Date().toISOString(),
    properties: readRecord(persistent, FIRST_TOUCH_KEY)?.['data'] ?? {},
    ...(proof ? { signup_proof: proof } : {}),
  };
  const response = await fetch(`${base}/site-journey/events`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${data.accessToken}` },
    credentials: 'include',
    keepalive: true,
    body: JSON.stringify(event),
  });
  if (!response.ok || response.status === 204) return;
  persistent?.setItem(reportedKey, '1');
  const body = (await response.json()) as { signup_recorded?: boolean };
  if (!proof || body.signup_recorded !== true) return;
  persistent?.removeItem(SIGNUP_PROOF_KEY);
  session?.removeItem(SIGNUP_PROOF_KEY);
}

/** Records the event in the background and ignores errors. */
export function recordWebsiteAccount(data: AuthData, eventName: SiteJourneyEventName): void {
  record(data, eventName).catch(() => undefined);
}
