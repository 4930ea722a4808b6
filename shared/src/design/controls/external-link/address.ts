import { serviceWebAddress } from '@/core/web-address';

const WITH_SCHEME =
  /^(?:[a-z][a-z\d+.-]*:\/\/|(?:mailto|tel|sms|geo|market|intent|file|data|blob|about|javascript|weixin):)/i;
/** Web addresses as lists of companies have them: "http:\\acme.com", "http:/acme.com", "http//acme.com". */
const MISTYPED_SLASHES = /^(https?)(?::[\\/]*|[\\/]{2})(?=[^\\/])/i;
const RELATIVE = /^(?:\/|\.\.?\/|\?|#)/;

/** Web pages, mails and telephones: nothing else that a text links to leaves the client. */
export const isOpenable = (address: string): boolean => /^(?:https?|mailto|tel):/i.test(address);

/** Completes an address as people write it ("acme.com"); blank gives the empty text. */
export function ensureExternalUrlScheme(value: string | null | undefined): string {
  const address = (value ?? '').trim().replace(MISTYPED_SLASHES, '$1://');
  if (!address || WITH_SCHEME.test(address)) return address;
  if (address.startsWith('//')) return `https:${address}`;
  return RELATIVE.test(address) ? address : `https://${address}`;
}

/** Whether a host is the service's own domain or lies beneath it. */
export function isVostrelHost(host: string): boolean {
  const site = serviceWebAddress();
  const own = URL.canParse(site) ? new URL(site).hostname.replace(/^www\./, '') : '';
  const asked = host.toLowerCase();
  return own !== '' && (asked === own || asked.endsWith(`.${own}`));
}

/** Forms that make an address look like another one: "https://own.com@evil.example", "https://own.com\@…". */
const isDisguised = (address: string): boolean =>
  address.includes('\\') || /^https?:\/*[^/?#]*@/i.test(address);

/** Whether the user is asked before a completed address opens. */
export function shouldConfirmExternalUrl(url: string): boolean {
  const address = url.trim();
  if (/^mailto:/i.test(address)) return true;
  if (!/^https?:\/\//i.test(address)) return false;
  if (isDisguised(address) || !URL.canParse(address)) return true;
  return !isVostrelHost(new URL(address).hostname);
}

/** Other forms of a web address that may answer when it does not. */
export function buildFallbackUrls(url: string): string[] {
  const address = ensureExternalUrlScheme(url);
  const [, scheme, host, rest = ''] = /^(https?):\/\/([^/?#]+)(.*)$/is.exec(address) ?? [];
  if (!scheme || !host || isDisguised(address)) return [];
  const secure = scheme.toLowerCase() === 'https';
  const plain = secure ? [`http://${host}${rest}`] : [];
  if (/^www\./i.test(host)) return plain;
  return [...plain, `https://www.${host}${rest}`, `http://www.${host}${rest}`];
}

/** Opens an address outside the client, without asking. */
export function openUrlDirect(url: string): void {
  const address = ensureExternalUrlScheme(url);
  if (!isOpenable(address)) return;
  try {
    window.open(address, '_blank', 'noopener,noreferrer');
  } catch {
    // An address that cannot be opened opens nothing.
  }
}
