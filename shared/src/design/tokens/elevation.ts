import { withAlpha } from './alpha';

/** `elevation` is the Android equivalent of the shadow. */
export const Elevation = {
  none: { y: 0, blur: 0, opacity: 0, elevation: 0 },
  xs: { y: 1, blur: 2, opacity: 0.04, elevation: 1 },
  sm: { y: 2, blur: 8, opacity: 0.04, elevation: 2 },
  md: { y: 12, blur: 32, opacity: 0.08, elevation: 8 },
  lg: { y: 24, blur: 64, opacity: 0.14, elevation: 16 },
  card: { y: 4, blur: 20, opacity: 0.06, elevation: 2 },
} as const;
export type ElevationLevel = keyof typeof Elevation;

interface ShadowLayer {
  y: number;
  blur: number;
  spread: number;
  opacity: number;
}

/** Levels that consist of several shadows. */
export const ElevationLayers: Partial<Record<ElevationLevel, readonly ShadowLayer[]>> = {
  card: [
    { y: 1, blur: 4, spread: 0, opacity: 0.05 },
    { y: 3, blur: 20, spread: 0, opacity: 0.06 },
  ],
};

/** The `box-shadow` of a level. The blur values of the tables are halved in CSS. */
export function boxShadow(level: ElevationLevel, ink: string): string {
  const layers = ElevationLayers[level] ?? [{ ...Elevation[level], spread: 0 }];
  return layers
    .map(({ y, blur, spread, opacity }) => `0 ${y}px ${blur / 2}px ${spread}px ${withAlpha(ink, opacity)}`)
    .join(', ');
}

export const makeElevation = (level: ElevationLevel, ink: string) => ({ boxShadow: boxShadow(level, ink) });
