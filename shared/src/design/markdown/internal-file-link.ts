/** The origin of links to stored files. `.invalid` is a reserved domain, so it is never contacted. */
export const INTERNAL_FILE_LINK_ORIGIN = 'https://stored-file.invalid';

/** Matches storage keys, which have exactly three path segments. */
export const INTERNAL_FILE_HREF_PATTERN = /^[^/]+\/[^/]+\/[^/]+$/;

/** Escapes "#" and "?" in file names, which would end the path. */
export const buildInternalFileHref = (path: string): string =>
  `${INTERNAL_FILE_LINK_ORIGIN}/${path.replace(/[#?]/g, encodeURIComponent)}`;

const LINE_BREAK_TAG = /<br\s*\/?>/gi;
/** Replaces line break tags by spaces. */
export const normalizeMarkdownContent = (content: string): string => content.replace(LINE_BREAK_TAG, ' ');

const LINK = /(?<!!)\[([^\]]+)\]\(\s*([^\s)]+)\s*\)/g;
const EXTERNAL = /^(?:mailto:|tel:|https?:\/\/)/i;
const SITE = /^(?:[a-z\d-]+\.)+[a-z]{2,}(?:[/?#]|$)/i;
const FILE = /^[^/]+\.(?:pdf|docx?|xlsx?|pptx?|csv|txt|md|html?|png|jpe?g|zip)$/i;
/** Whether it is a web address without a scheme: "acme.com/products/led". */
export const isAddressWithoutScheme = (target: string): boolean => SITE.test(target) && !FILE.test(target);

const trimLeadingSlash = (target: string): string => target.replace(/^\.?\//, '').trim();

/** Converts a bare storage key to a stored-file link; returns other targets unchanged. */
export function toInternalHref(target: string): string {
  if (EXTERNAL.test(target) || target.startsWith(INTERNAL_FILE_LINK_ORIGIN)) return target;
  const path = trimLeadingSlash(target);
  return INTERNAL_FILE_HREF_PATTERN.test(path) ? buildInternalFileHref(path) : target;
}

/** Converts markdown links with bare storage keys to stored-file links. */
export const rewriteInternalFileMarkdownLinks = (content: string): string =>
  content.replace(LINK, (link, label: string, target: string) => {
    const href = toInternalHref(target);
    return href === target ? link : `[${label}](${href})`;
  });

/** Decodes a path; returns it unchanged if a name contains a plain percent sign, as in "100%.pdf". */
function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

/** The storage key of a stored-file link; null for other links. */
export function resolveInternalFilePathFromHref(href: string | null | undefined): string | null {
  const address = (href ?? '').trim();
  // The origin of stored files begins with "https://" too, so it is removed first.
  const isExternal = EXTERNAL.test(address.replace(`${INTERNAL_FILE_LINK_ORIGIN}/`, ''));
  if (!address || isExternal) return null;
  const path = address.startsWith(`${INTERNAL_FILE_LINK_ORIGIN}/`)
    ? decodePath(URL.canParse(address) ? new URL(address).pathname.replace(/^\/+/, '') : '')
    : trimLeadingSlash(address);
  return INTERNAL_FILE_HREF_PATTERN.test(path) ? path : null;
}

export const isInternalFileLinkHref = (href: string | null | undefined): boolean =>
  resolveInternalFilePathFromHref(href) !== null;
