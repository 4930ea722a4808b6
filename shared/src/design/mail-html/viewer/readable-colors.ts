/** Minimum contrast. On light backgrounds it is lower than that of the light grey that is common for small print. */
const MIN_CONTRAST = { onLight: 1.5, onDark: 2 };
const COLORED = '[style*="color" i],[style*="background" i],[bgcolor],[color]';
/** Nested backgrounds are handled level by level, up to this depth. */
const MAX_DEPTH = 3;

/** The luminance of an opaque colour; null for transparent ones. */
function luminanceOf(color: string): number | null {
  const parts = /^rgba?\((\d+), (\d+), (\d+)(?:, ([\d.]+))?\)$/.exec(color);
  if (!parts || Number(parts[4] ?? 1) < 0.5) return null;
  const [red = 0, green = 0, blue = 0] = parts.slice(1, 4).map((part) => (Number(part) / 255) ** 2.2);
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** Creates a function that returns the luminance behind an element; null if there is an image. */
function createBackgroundReader(mail: Element) {
  const cache = new Map<Element | null, number | null>([[mail, 1]]);
  const getBackground = (element: Element | null): number | null => {
    const cached = cache.get(element);
    if (cached !== undefined || !element) return cached ?? null;
    const { backgroundColor, backgroundImage } = getComputedStyle(element);
    const hasImage = Boolean(backgroundImage) && backgroundImage !== 'none';
    const background = hasImage
      ? null
      : (luminanceOf(backgroundColor) ?? getBackground(element.parentElement));
    cache.set(element, background);
    return background;
  };
  return getBackground;
}

/**
 * Changes the colour of text without sufficient contrast. Mails from dark mail programs contain white text, but their
 * dark background is in the `body` or a style sheet, which the sanitizer removes.
 */
export function ensureReadableColors(mail: HTMLElement): void {
  const colored = [...mail.querySelectorAll<HTMLElement>(COLORED)];
  const getBackground = createBackgroundReader(mail);
  for (let depth = 0; depth < MAX_DEPTH; depth += 1) {
    const unreadable = colored.flatMap((element) => {
      const [text, background] = [luminanceOf(getComputedStyle(element).color), getBackground(element)];
      if (text === null || background === null) return [];
      const contrast = (Math.max(text, background) + 0.05) / (Math.min(text, background) + 0.05);
      const isLight = background > 0.2;
      const isUnreadable = contrast < MIN_CONTRAST[isLight ? 'onLight' : 'onDark'];
      return isUnreadable ? [{ element, color: isLight ? '#1f2329' : '#fff' }] : [];
    });
    if (!unreadable.length) return;
    for (const { element, color } of unreadable) element.style.setProperty('color', color, 'important');
  }
}
