/** Marks a link to one of the user's stored files. `.invalid` can belong to nobody, so it is never contacted. */
export const INTERNAL_FILE_LINK_ORIGIN = 'https://stored-file.invalid';

/** The storage key of a user's file: exactly three parts. */
export const INTERNAL_FILE_HREF_PATTERN = /^[^/]+\/[^/]+\/[^/]+$/;

/** In an address, "#" and "?" would end the path; in a file's name they are letters like others. */
export const buildInternalFileHref = (path: string): string =>
  `${INTERNAL_FILE_LINK_ORIGIN}/${path.replace(/[#?]/g, encodeURIComponent)}`;

const LINE_BREAK_TAG = /<br\s*\/?>/gi;
export const normalizeMarkdownContent = (content: string): string => content.replace(LINE_BREAK_TAG, ' ');

const LINK = /(?<!!)\[([^\]]+)\]\(\s*([^\s)]+)\s*\)/g;
const OUTSIDE = /^(?:mailto:|tel:|https?:\/\/)/i;
const SITE = /^(?:[a-z\d-]+\.)+[a-z]{2,}(?:[/?#]|$)/i;
const FILE = /^[^/]+\.(?:pdf|docx?|xlsx?|pptx?|csv|txt|md|html?|png|jpe?g|zip)$/i;
/** A web address as people say it: "acme.com/products/led". */
export const isSite = (target: string): boolean => SITE.test(target) && !FILE.test(target);

const withoutLead = (target: string): string => target.replace(/^\.?\//, '').trim();

/** The stored-file form of a link target that is a bare storage key; any other target stays. */
export function internalHrefOf(target: string): string {
  if (OUTSIDE.test(target) || target.startsWith(INTERNAL_FILE_LINK_ORIGIN)) return target;
  const path = withoutLead(target);
  return INTERNAL_FILE_HREF_PATTERN.test(path) && !isSite(target) ? buildInternalFileHref(path) : target;
}

/** Turns markdown links to bare storage keys into links that every reader recognises as stored files. */
export const rewriteInternalFileMarkdownLinks = (content: string): string =>
  content.replace(LINK, (link, label: string, target: string) => {
    const href = internalHrefOf(target);
    return href === target ? link : `[${label}](${href})`;
  });

/** A name may hold a percent sign that starts no escape, as in "100%.pdf". */
function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

/** The storage key a link stands for, or nothing: then it is an ordinary link. */
export function resolveInternalFilePathFromHref(href: string | null | undefined): string | null {
  const address = (href ?? '').trim();
  const isOutside = OUTSIDE.test(address.replace(`${INTERNAL_FILE_LINK_ORIGIN}/`, ''));
  if (!address || isOutside || isSite(address)) return null;
  const path = address.startsWith(`${INTERNAL_FILE_LINK_ORIGIN}/`)
    ? decoded(URL.canParse(address) ? new URL(address).pathname.replace(/^\/+/, '') : '')
    : withoutLead(address);
  return INTERNAL_FILE_HREF_PATTERN.test(path) ? path : null;
}

export const isInternalFileLinkHref = (href: string | null | undefined): boolean =>
  resolveInternalFilePathFromHref(href) !== null;
