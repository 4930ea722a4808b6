import { firstBelow, scrollTo } from '@/design/controls/contents';

interface Place {
  /** Which of the text's pieces stands at the upper edge, and how far above it begins. */
  piece: number;
  above: number;
}
const PIECES = 'h1,h2,h3,h4,h5,h6,p,li,tr,pre';
const kept = new Map<string, Place>();

/**
 * Where somebody is in each report, for as long as the client runs. Not in px from the top: what is out of sight has
 * only an estimated height.
 */
export function keepPlace(key: string, scroller: HTMLElement): void {
  const { top } = scroller.getBoundingClientRect();
  const pieces = scroller.querySelectorAll(PIECES);
  const piece = firstBelow(pieces, top) - 1;
  const element = pieces[piece];
  if (element && scroller.scrollTop > 0)
    kept.set(key, { piece, above: top - element.getBoundingClientRect().top });
  else kept.delete(key);
}

export function returnToPlace(key: string, scroller: HTMLElement): void {
  const place = kept.get(key);
  const element = place && scroller.querySelectorAll(PIECES)[place.piece];
  if (element) scrollTo(scroller, element, -place.above);
}
