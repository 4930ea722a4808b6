/** Attributes whose address the browser loads automatically. */
const LOADING_ATTRIBUTES = new Set(['src', 'srcset', 'poster', 'background']);
const EMBEDDED = /^\s*(?:data|blob|cid):/i;
/** CSS functions that load an address. Backslashes are included, as they can encode any of these names. */
const LOADING_FUNCTION = /url\(|image\(|image-set\(|src\(|\\/i;

function removeLoadingStyles({ style }: HTMLElement): number {
  const properties = Array.from(style).filter((name) => {
    const value = style.getPropertyValue(name);
    // Browsers hide the parts of a shorthand such as "background" if it contains a variable.
    return !value || (LOADING_FUNCTION.test(value) && !/^url\(["']?data:[^)]*\)$/i.test(value));
  });
  for (const name of properties) style.removeProperty(name);
  return properties.length;
}

/**
 * Removes everything from sanitized mail HTML that would be loaded from other servers, as this tells the sender when
 * and where the mail was opened. `blockedCount` is the number of removed addresses.
 */
export function blockRemoteContent(html: string): { html: string; blockedCount: number } {
  // A parsed document does not load anything.
  const page = new DOMParser().parseFromString(html, 'text/html');
  let blockedCount = 0;
  for (const element of page.body.querySelectorAll<HTMLElement>('*')) {
    const attributes = Array.from(element.attributes).filter(
      // The list in a "srcset" can contain both embedded and remote images.
      ({ name, value }) => LOADING_ATTRIBUTES.has(name) && (name === 'srcset' || !EMBEDDED.test(value)),
    );
    for (const { name } of attributes) element.removeAttribute(name);
    blockedCount += attributes.length;
    if (element.hasAttribute('style')) blockedCount += removeLoadingStyles(element);
  }
  return { html: blockedCount ? page.body.innerHTML : html, blockedCount };
}
