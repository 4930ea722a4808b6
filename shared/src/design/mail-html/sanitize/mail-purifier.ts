import createPurifier, { type Config } from 'dompurify';
import { FORBIDDEN } from './forbidden';

export const PURIFY_CONFIG: Config = {
  USE_PROFILES: { html: true },
  ...FORBIDDEN,
  ALLOW_DATA_ATTR: false,
};

function create() {
  const purifier = createPurifier(window);
  purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
    // Stored references of uploaded pictures; they are resolved only where a mail is shown.
    if (
      attribute.attrName === 'src' &&
      element.nodeName === 'IMG' &&
      /^\s*sigimg:/i.test(attribute.attrValue)
    ) {
      attribute.forceKeepAttr = true;
    }
  });
  return purifier;
}

let purifier: ReturnType<typeof create> | undefined;

/** A sanitizer of our own, so that its rules and those of other users of the library do not meet. */
function supported(): ReturnType<typeof create> {
  purifier ??= create();
  if (!purifier.isSupported) throw new Error('No document to sanitize HTML with');
  return purifier;
}

export const purify = (html: string): string => supported().sanitize(html, PURIFY_CONFIG);

/** Cleans what stands in an element, without reading it anew. */
export const purifyElement = (element: HTMLElement): void =>
  void supported().sanitize(element, { ...PURIFY_CONFIG, IN_PLACE: true });
