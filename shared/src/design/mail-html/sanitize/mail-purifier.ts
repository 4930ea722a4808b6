import createPurifier, { type Config } from 'dompurify';
import { FORBIDDEN } from './forbidden';

export const PURIFY_CONFIG: Config = {
  USE_PROFILES: { html: true },
  ...FORBIDDEN,
  ALLOW_DATA_ATTR: false,
};

function createMailPurifier(config: Config) {
  const purifier = createPurifier(window);
  // Read once: for each cell of a large table it would take longer than the sanitizing.
  purifier.setConfig(config);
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

/** Creates a separate DOMPurify instance at first use, so that its hooks do not affect other users of the library. */
function purifierWith(config: Config): () => ReturnType<typeof createMailPurifier> {
  let purifier: ReturnType<typeof createMailPurifier> | undefined;
  return () => {
    purifier ??= createMailPurifier(config);
    if (!purifier.isSupported) throw new Error('No document to sanitize HTML with');
    return purifier;
  };
}
const forText = purifierWith(PURIFY_CONFIG);
const forElements = purifierWith({ ...PURIFY_CONFIG, IN_PLACE: true });

export const purify = (html: string): string => forText().sanitize(html);

/** Sanitizes the content of an element in place, without parsing it again. */
export const purifyElement = (element: HTMLElement): void => void forElements().sanitize(element);
