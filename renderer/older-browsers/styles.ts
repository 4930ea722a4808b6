/** What the client's styles say and older browsers do not understand. Runs as `functions.ts` does, and after it. */

/** A colour as the page has it, or null where it differs from place to place. */
const partsOf = (color: string): number[] | null => {
  const [, name] = /^var\((--[\w-]+)\)$/.exec(color) ?? [];
  const { style } = new Option();
  style.color = name ? getComputedStyle(document.documentElement).getPropertyValue(name).trim() : color;
  if (style.color === 'transparent') return [0, 0, 0, 0];
  const [red, green, blue, alpha = 1] = (style.color.match(/[\d.]+/g) ?? []).map(Number);
  return red === undefined || green === undefined || blue === undefined ? null : [red, green, blue, alpha];
};

const COLOR = String.raw`(var\([^()]*\)|#?\w+)`;
const MIX = new RegExp(
  String.raw`color-mix\(in srgb, ?${COLOR}(?: ([\d.]+)%)?, ?${COLOR}(?:[^()]|\([^()]*\))*\)`,
  'gi',
);

const mixed = (_mix: string, first: string, percent: string | undefined, second: string): string => {
  const share = Number(percent ?? 50) / 100;
  const [one, other] = [partsOf(first), partsOf(second)];
  if (!one || !other) return share < 0.5 ? second : first;
  const [weight, rest] = [(one[3] ?? 1) * share, (other[3] ?? 1) * (1 - share)];
  const part = (at: number) => ((one[at] ?? 0) * weight + (other[at] ?? 0) * rest) / (weight + rest || 1);
  return `rgba(${part(0)},${part(1)},${part(2)},${weight + rest})`;
};

/** Values with variables stay as they were written until they are used, so they can still be read here. */
const mixColors = (rules: CSSRuleList): void => {
  for (const rule of rules) {
    const { style, cssRules } = rule as CSSStyleRule;
    if (style?.cssText.includes('color-mix(')) style.cssText = style.cssText.replace(MIX, mixed);
    if (cssRules) mixColors(cssRules);
  }
};

const addStyles = (css: string): void => {
  const element = document.createElement('style');
  element.textContent = css;
  document.head.append(element);
};

/** The first screen's styles stand in the page. */
const hideScrollbars = async (styles: HTMLLinkElement | HTMLStyleElement): Promise<void> => {
  const css = 'href' in styles ? await (await fetch(styles.href)).text() : styles.textContent;
  for (const [, where] of css.matchAll(/([^{}]+)\{[^{}]*scrollbar-width:none/g))
    addStyles(`:is(${where})::-webkit-scrollbar{display:none}`);
};

// The rows of long lists stand where this says.
if (!('translate' in new Option().style))
  Object.defineProperty(CSSStyleDeclaration.prototype, 'translate', {
    set(this: CSSStyleDeclaration, value: string | null) {
      this.transform = value ? `translate(${value.trim().replace(/\s+/, ',')})` : '';
    },
  });

const mixesColors = CSS.supports('color', 'color-mix(in srgb,red,red)');
const hasScrollbars = CSS.supports('scrollbar-width', 'none');
const waiting = new Set<CSSStyleSheet>();

if (!hasScrollbars)
  addStyles(
    '::-webkit-scrollbar{width:8px;height:8px}::-webkit-scrollbar-thumb{border-radius:4px;background:rgba(128,136,150,.4)}',
  );

// Styles arrive with the screens that need them.
document.addEventListener(
  'load',
  ({ target }) => {
    if (!(target instanceof HTMLLinkElement || target instanceof HTMLStyleElement) || !target.sheet) return;
    if (!hasScrollbars) void hideScrollbars(target);
    if (mixesColors) return;
    waiting.add(target.sheet);
    // The colours' own names come with the client's script.
    if (!partsOf('var(--c-bg-1)')) return;
    for (const sheet of waiting) mixColors(sheet.cssRules);
    waiting.clear();
  },
  true,
);
