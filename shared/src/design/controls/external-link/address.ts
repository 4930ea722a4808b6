import { serviceWebAddress } from '@/core/web-address';

const WITH_SCHEME =
  /^(?:[a-z][a-z\d+.-]*:\/\/|(?:mailto|tel|sms|geo|market|intent|file|data|blob|about|javascript|weixin):)/i;
/** Malformed schemes found in company data: "http:\\acme.com", "http:/acme.com", "http//acme.com". */
const MISTYPED_SLASHES = /^(https?)(?::[\\/]*|[\\/]{2})(?=[^\\/])/i;
const RELATIVE = /^(?:\/|\.\.?\/|\?|#)/;

/** Only web, mail and telephone links are opened; other schemes are not safe. */
export const isOpenable = (address: string): boolean => /^(?:https?|mailto|tel):/i.test(address);

/** Adds the missing scheme to an address such as "acme.com"; returns "" for a blank one. */
export function ensureExternalUrlScheme(value: string | null | undefined): string {
  const address = (value ?? '').trim().replace(MISTYPED_SLASHES, '$1://');
  if (!address || WITH_SCHEME.test(address)) return address;
  if (address.startsWith('//')) return `https:${address}`;
  return RELATIVE.test(address) ? address : `https://${address}`;
}

/** Whether a host is the service's domain or a subdomain of it. */
export function isVostrelHost(host: string): boolean {
  const site = serviceWebAddress();
  const own = URL.canParse(site) ? new URL(site).hostname.replace(/^www\./, '') : '';
  const name = host.toLowerCase();
  return own !== '' && (name === own || name.endsWith(`.${own}`));
}

/** Detects addresses that hide their real host: "https://own.com@evil.example", "https://own.com\@…". */
const isDisguised = (address: string): boolean =>
  address.includes('\\') || /^https?:\/*[^/?#]*@/i.test(address);

/** Whether opening an address needs a confirmation; expects an address with a scheme. */
export function shouldConfirmExternalUrl(url: string): boolean {
  const address = url.trim();
  if (/^mailto:/i.test(address)) return true;
  if (!/^https?:\/\//i.test(address)) return false;
  if (isDisguised(address) || !URL.canParse(address)) return true;
  return !isVostrelHost(new URL(address).hostname);
}

/** The address that the browser opens: unlike the written one, it reveals letters that imitate a slash or another letter. */
export const resolveAddress = (url: string): string => (URL.canParse(url) ? new URL(url).href : url);

/** Alternatives to try when a web address does not load: http instead of https, with "www.". */
export function buildFallbackUrls(url: string): string[] {
  const address = ensureExternalUrlScheme(url);
  const [, scheme, host, rest = ''] = /^(https?):\/\/([^/?#]+)(.*)$/is.exec(address) ?? [];
  if (!scheme || !host || isDisguised(address)) return [];
  const secure = scheme.toLowerCase() === 'https';
  const plain = secure ? [`http://${host}${rest}`] : [];
  if (/^www\./i.test(host)) return plain;
  return [...plain, `https://www.${host}${rest}`, `http://www.${host}${rest}`];
}

/** Opens an address in the browser without a confirmation. */
export function openUrlDirect(url: string): void {
  const address = ensureExternalUrlScheme(url);
  if (!isOpenable(address)) return;
  try {
    window.open(address, '_blank', 'noopener,noreferrer');
  } catch {
    // A blocked or invalid address is ignored.
  }
}
