interface ShadowOptions {
  blur?: number;
  spread?: number;
}

/** The shadow of pool cards and of raised elements on them. */
export const poolCardShadow = (color: string, { blur = 4, spread = -2 }: ShadowOptions = {}): string =>
  `0px 1px ${blur}px ${spread}px ${color}`;
