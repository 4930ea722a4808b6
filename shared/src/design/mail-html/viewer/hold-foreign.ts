/** Attributes whose address the browser fetches by itself. */
const FETCHED = new Set(['src', 'srcset', 'poster', 'background']);
const IN_THE_MAIL = /^\s*(?:data|blob|cid):/i;
/** A backslash can spell any of these words. */
const FETCHES = /url\(|image\(|image-set\(|src\(|\\/i;

function holdStyle({ style }: HTMLElement): number {
  const fetching = Array.from(style).filter((name) => {
    const value = style.getPropertyValue(name);
    return FETCHES.test(value) && !/^url\(["']?data:[^)]*\)$/i.test(value);
  });
  for (const name of fetching) style.removeProperty(name);
  return fetching.length;
}

/**
 * Takes out of sanitized mail HTML whatever would be fetched from elsewhere: it tells the sender that, when and where
 * the mail was opened. `held` counts what is missing.
 */
export function holdForeign(html: string): { html: string; held: number } {
  // A document of its own fetches nothing.
  const page = new DOMParser().parseFromString(html, 'text/html');
  let held = 0;
  for (const element of page.body.querySelectorAll<HTMLElement>('*')) {
    const fetching = Array.from(element.attributes).filter(
      ({ name, value }) => FETCHED.has(name) && !IN_THE_MAIL.test(value),
    );
    for (const { name } of fetching) element.removeAttribute(name);
    held += fetching.length;
    if (element.hasAttribute('style')) held += holdStyle(element);
  }
  return held ? { html: page.body.innerHTML, held } : { html, held };
}
