/**
 * Replaces styles that older browsers do not support. Runs under the same conditions as `functions.ts`, after
 * it.
 */

/** Red, green, blue and alpha of a colour, or null for those that depend on the element, such as `currentcolor`. */
const parseColor = (color: string): number[] | null => {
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

const replaceMix = (_mix: string, first: string, percent: string | undefined, second: string): string => {
  const share = Number(percent ?? 50) / 100;
  const [one, other] = [parseColor(first), parseColor(second)];
  if (!one || !other) return share < 0.5 ? second : first;
  const [weight, rest] = [(one[3] ?? 1) * share, (other[3] ?? 1) * (1 - share)];
  const part = (at: number) => ((one[at] ?? 0) * weight + (other[at] ?? 0) * rest) / (weight + rest || 1);
  return `rgba(${part(0)},${part(1)},${part(2)},${weight + rest})`;
};

/**
 * Replaces `color-mix` by the resulting colour. The browser drops values that it does not understand, but keeps those
 * that contain a variable.
 */
const mixColors = (rules: CSSRuleList): void => {
  for (const rule of rules) {
    const { style, cssRules } = rule as CSSStyleRule;
    if (style?.cssText.includes('color-mix(')) style.cssText = style.cssText.replace(MIX, replaceMix);
    if (cssRules) mixColors(cssRules);
  }
};

const addStyles = (css: string): void => {
  const element = document.createElement('style');
  element.textContent = css;
  document.head.append(element);
};

/** Replaces `scrollbar-width: none`. The styles of the first screen are inlined in the page. */
const hideScrollbars = async (styles: HTMLLinkElement | HTMLStyleElement): Promise<void> => {
  const css = 'href' in styles ? await (await fetch(styles.href)).text() : styles.textContent;
  for (const [, where] of css.matchAll(/([^{}]+)\{[^{}]*scrollbar-width:none/g))
    addStyles(`:is(${where})::-webkit-scrollbar{display:none}`);
};

// Long lists position their rows with `translate`.
if (!('translate' in new Option().style))
  Object.defineProperty(CSSStyleDeclaration.prototype, 'translate', {
    set(this: CSSStyleDeclaration, value: string | null) {
      this.transform = value ? `translate(${value.trim().replace(/\s+/, ',')})` : '';
    },
  });

const supportsColorMix = CSS.supports('color', 'color-mix(in srgb,red,red)');
const supportsScrollbarWidth = CSS.supports('scrollbar-width', 'none');
const pendingSheets = new Set<CSSStyleSheet>();

if (!supportsScrollbarWidth)
  addStyles(
    '::-webkit-scrollbar{width:8px;height:8px}::-webkit-scrollbar-thumb{border-radius:4px;background:rgba(128,136,150,.4)}',
  );

// Stylesheets are loaded together with their screens.
document.addEventListener(
  'load',
  ({ target }) => {
    if (!(target instanceof HTMLLinkElement || target instanceof HTMLStyleElement) || !target.sheet) return;
    if (!supportsScrollbarWidth) void hideScrollbars(target);
    if (supportsColorMix) return;
    pendingSheets.add(target.sheet);
    // The colour variables are defined by the client's script, so stylesheets wait until they exist.
    if (!parseColor('var(--c-bg-1)')) return;
    for (const sheet of pendingSheets) mixColors(sheet.cssRules);
    pendingSheets.clear();
  },
  true,
);
