/** On white less than the palest grey that people choose for small print. */
const LEAST_CONTRAST = { onLight: 1.5, onDark: 2 };
const COLORED = '[style*="color" i],[style*="background" i],[bgcolor],[color]';
/** A table with a dark ground in it may hold a white one: each is set off from the one around it. */
const DEEPEST = 3;

/** The lightness of a colour that covers; nothing for any other. */
function luminanceOf(color: string): number | null {
  const parts = /^rgba?\((\d+), (\d+), (\d+)(?:, ([\d.]+))?\)$/.exec(color);
  if (!parts || Number(parts[4] ?? 1) < 0.5) return null;
  const [red = 0, green = 0, blue = 0] = parts.slice(1, 4).map((part) => (Number(part) / 255) ** 2.2);
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** How light it is behind an element of a mail on white paper; nothing where a picture is. */
function groundsIn(mail: Element) {
  const known = new Map<Element | null, number | null>([[mail, 1]]);
  const groundOf = (element: Element | null): number | null => {
    const found = known.get(element);
    if (found !== undefined || !element) return found ?? null;
    const { backgroundColor, backgroundImage } = getComputedStyle(element);
    const hasPicture = Boolean(backgroundImage) && backgroundImage !== 'none';
    const ground = hasPicture ? null : (luminanceOf(backgroundColor) ?? groundOf(element.parentElement));
    known.set(element, ground);
    return ground;
  };
  return groundOf;
}

/**
 * Who writes in a dark mail program sends white words, and their ground with the body or a style sheet, which no mail
 * keeps here: they would stand white on white.
 */
export function keepReadable(mail: HTMLElement): void {
  const colored = [...mail.querySelectorAll<HTMLElement>(COLORED)];
  const groundOf = groundsIn(mail);
  for (let depth = 0; depth < DEEPEST; depth += 1) {
    const lost = colored.flatMap((element) => {
      const [ink, ground] = [luminanceOf(getComputedStyle(element).color), groundOf(element)];
      if (ink === null || ground === null) return [];
      const contrast = (Math.max(ink, ground) + 0.05) / (Math.min(ink, ground) + 0.05);
      const isLight = ground > 0.2;
      const isLost = contrast < LEAST_CONTRAST[isLight ? 'onLight' : 'onDark'];
      return isLost ? [{ element, color: isLight ? '#1f2329' : '#fff' }] : [];
    });
    if (!lost.length) return;
    for (const { element, color } of lost) element.style.setProperty('color', color, 'important');
  }
}
