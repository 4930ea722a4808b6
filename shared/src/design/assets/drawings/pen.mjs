// @ts-check
/** Shared colours and SVG helpers; they give all pictures one style. */
export const INK = '#21343F';
export const CREAM = '#FFF8EC';
export const BLUSH = '#FF8F8A';

/** @type {string[]} */ let definitions = [];

/** Builds the SVG of a picture. @param {number} width @param {number} height @param {() => string} draw */
export function picture(width, height, draw) {
  definitions = [];
  const body = draw();
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs>${definitions.join('')}</defs>${body}</svg>`;
}

/** @param {(id: string) => string} write */
function define(write) {
  const id = `d${definitions.length}`;
  definitions.push(write(id));
  return `url(#${id})`;
}

/** A gradient fill, lighter at the upper left. @param {string} light @param {string} deep */
export const lit = (light, deep, direction = 'x1="0.3" y1="0" x2="0.7" y2="1"') =>
  define(
    (id) =>
      `<linearGradient id="${id}" ${direction}><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient>`,
  );

/** Clips content to a shape. @param {string} shape @param {string} content */
export const inside = (shape, content) =>
  `<g clip-path="${define((id) => `<clipPath id="${id}">${shape}</clipPath>`)}">${content}</g>`;

/** A soft round shape, fuller than an ellipse. */
export function blob(
  /** @type {number} */ x,
  /** @type {number} */ y,
  /** @type {number} */ rx,
  /** @type {number} */ ry,
  fill = '#000',
  fullness = 0.66,
) {
  const [kx, ky] = [rx * fullness, ry * fullness];
  const path =
    `M${x - rx} ${y}C${x - rx} ${y - ky} ${x - kx} ${y - ry} ${x} ${y - ry}` +
    `S${x + rx} ${y - ky} ${x + rx} ${y}S${x + kx} ${y + ry} ${x} ${y + ry}S${x - rx} ${y + ky} ${x - rx} ${y}Z`;
  return `<path d="${path}" fill="${fill}"/>`;
}

/** @param {string} d @param {string} fill */
export const shape = (d, fill, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`;
/** @param {string} d */
export const line = (d, width = 2.6, color = INK, more = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;
/** @param {number} x @param {number} y @param {number} rx @param {number} ry @param {string} fill */
export const oval = (x, y, rx, ry, fill, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;
/** Draws content and its mirror image. @param {string} content */
export const mirrored = (content, axis = 50) =>
  `${content}<g transform="translate(${2 * axis} 0) scale(-1 1)">${content}</g>`;
/** @param {string} content @param {string} transform */
export const moved = (content, transform) => `<g transform="${transform}">${content}</g>`;
