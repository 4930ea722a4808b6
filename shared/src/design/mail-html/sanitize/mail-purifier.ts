import createPurifier, { type Config } from 'dompurify';
import { FORBIDDEN } from './forbidden';

export const PURIFY_CONFIG: Config = {
  USE_PROFILES: { html: true },
  ...FORBIDDEN,
  ALLOW_DATA_ATTR: false,
};

function createMailPurifier() {
  const purifier = createPurifier(window);
  purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
    // References to uploaded images are preserved; they are resolved when a mail is shown.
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

let purifier: ReturnType<typeof createMailPurifier> | undefined;

/** A separate DOMPurify instance, so that its hooks do not affect other users of the library. */
function getPurifier(): ReturnType<typeof createMailPurifier> {
  purifier ??= createMailPurifier();
  if (!purifier.isSupported) throw new Error('No document to sanitize HTML with');
  return purifier;
}

export const purify = (html: string): string => getPurifier().sanitize(html, PURIFY_CONFIG);

/** Sanitizes the content of an element in place, without parsing it again. */
export const purifyElement = (element: HTMLElement): void =>
  void getPurifier().sanitize(element, { ...PURIFY_CONFIG, IN_PLACE: true });
