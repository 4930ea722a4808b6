export type PopoverSide = 'top' | 'bottom' | 'left' | 'right';
type PopoverAlign = 'start' | 'center' | 'end';
/** "bottom-start" is below the trigger with aligned left edges; without a suffix the content is centred. */
export type PopoverPlacement = PopoverSide | `${PopoverSide}-${'start' | 'end'}`;

export function splitPlacement(placement: PopoverPlacement): { side: PopoverSide; align: PopoverAlign } {
  const [side, align = 'center'] = placement.split('-') as [PopoverSide, PopoverAlign?];
  return { side, align };
}

export const buildPlacement = (side: PopoverSide, align: PopoverAlign): PopoverPlacement =>
  align === 'center' ? side : `${side}-${align}`;

const OPPOSITE = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const;
export const getOppositeSide = (side: PopoverSide): PopoverSide => OPPOSITE[side];
