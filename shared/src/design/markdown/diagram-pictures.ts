import { walkTokens, type Token, type Tokens } from 'marked';
import { LIGHT_COLORS } from '@/design/tokens';
import { languageOf } from './blocks';
import { drawDiagram } from './draw-diagram';

/** Letters stay sharp on paper. */
const SCALE = 2;
/** Dots an inch at which a drawing has its size of the screen. */
const SCREEN_DENSITY = 96 * SCALE;
/** What a page has room for, in inches. */
const [PAGE_WIDTH, PAGE_HEIGHT] = [5.8, 8];

/** Writes into a JPEG how many dots make an inch: programs would draw it too large, and a high one over the page's end. */
function withDensity(address: string, density: number): string {
  const [head = '', content = ''] = address.split(',');
  const file = Uint8Array.from(atob(content), (sign) => sign.charCodeAt(0));
  file.set([1, density >> 8, density & 255, density >> 8, density & 255], 13);
  return `${head},${btoa(Array.from(file, (byte) => String.fromCharCode(byte)).join(''))}`;
}

/** A JPEG data address of a diagram. */
async function pictureOf(source: string, id: string): Promise<string> {
  const drawn = await drawDiagram(id, source, LIGHT_COLORS.BG_3);
  const svg = new DOMParser().parseFromString(drawn, 'text/html').querySelector('svg');
  const [, , width = 0, height = 0] = (svg?.getAttribute('viewBox') ?? '').split(/[\s,]+/).map(Number);
  if (!svg || !width || !height) throw new Error('the drawing has no size');
  svg.setAttribute('width', String(width));
  svg.setAttribute('height', String(height));
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(svg))}`;
  await image.decode();
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [width * SCALE, height * SCALE];
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  const density = Math.max(SCREEN_DENSITY, canvas.width / PAGE_WIDTH, canvas.height / PAGE_HEIGHT);
  return withDensity(canvas.toDataURL('image/jpeg', 0.95), Math.ceil(density));
}

/** Puts pictures in the place of diagrams, for programs that would show their source. What cannot be drawn stays as it is. */
export async function drawDiagrams(tokens: Token[]): Promise<void> {
  const diagrams: Tokens.Code[] = [];
  void walkTokens(tokens, (token) => {
    if (token.type === 'code' && languageOf(token['lang']).toLowerCase() === 'mermaid')
      diagrams.push(token as Tokens.Code);
  });
  for (const [at, diagram] of diagrams.entries()) {
    try {
      const href = await pictureOf(diagram.text, `exported-diagram-${at}`);
      const image = { type: 'image', raw: diagram.raw, href, title: null, text: '', tokens: [] };
      Object.assign(diagram, { type: 'paragraph', tokens: [image] });
    } catch (error) {
      console.warn('A diagram could not be drawn for a document:', error);
    }
  }
}
