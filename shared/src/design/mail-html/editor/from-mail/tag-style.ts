const FONT_SIZES = ['', '10px', '13px', '16px', '18px', '24px', '32px', '48px'];
const TAG_STYLES: Readonly<Record<string, string>> = {
  big: 'font-size:larger',
  code: 'font-family:monospace',
  kbd: 'font-family:monospace',
  mark: 'background-color:yellow;color:black',
  samp: 'font-family:monospace',
  small: 'font-size:smaller',
  sub: 'vertical-align:sub;font-size:smaller',
  sup: 'vertical-align:super;font-size:smaller',
  tt: 'font-family:monospace',
};
function fontStyle(font: HTMLElement): string {
  const [color, face, size] = ['color', 'face', 'size'].map((name) => font.getAttribute(name));
  return [
    color && `color:${color}`,
    face && `font-family:${face}`,
    size && `font-size:${FONT_SIZES[Number(size)] ?? 'medium'}`,
  ]
    .filter(Boolean)
    .join(';');
}

/** The CSS equivalent of an inline element such as `<font>` or `<small>`. */
export const getTagStyle = (element: HTMLElement): string =>
  element.localName === 'font' ? fontStyle(element) : (TAG_STYLES[element.localName] ?? '');
