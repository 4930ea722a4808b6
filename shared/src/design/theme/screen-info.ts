import { useEffect, useState } from 'react';
import { Breakpoint } from '@/design/tokens';
import { isNativeMobile, Platform } from '@/platform/platform';

export type BreakpointName = keyof typeof Breakpoint;

export interface ScreenInfo {
  width: number;
  height: number;
  breakpoint: BreakpointName;
  isMobile: boolean;
  isTablet: boolean;
  isDesktop: boolean;
  isWide: boolean;
  isUltrawide: boolean;
  orientation: 'landscape' | 'portrait';
  isMobileWeb: boolean;
}

const FALLBACK: ScreenInfo = {
  width: 1024,
  height: 768,
  breakpoint: 'desktop',
  isMobile: false,
  isTablet: false,
  isDesktop: true,
  isWide: false,
  isUltrawide: false,
  orientation: 'landscape',
  isMobileWeb: false,
};

const sizeOr = (size: unknown, fallback: number): number =>
  typeof size === 'number' && !Number.isNaN(size) ? size : fallback;

export function getBreakpoint(width: unknown): BreakpointName {
  const size = sizeOr(width, FALLBACK.width);
  if (size >= Breakpoint.ultrawide) return 'ultrawide';
  if (size >= Breakpoint.wide) return 'wide';
  if (size >= Breakpoint.desktop) return 'desktop';
  return size >= Breakpoint.tablet ? 'tablet' : 'mobile';
}

export function getScreenInfo(givenWidth: unknown, givenHeight: unknown): ScreenInfo {
  try {
    const width = sizeOr(givenWidth, FALLBACK.width);
    const height = sizeOr(givenHeight, FALLBACK.height);
    const breakpoint = getBreakpoint(width);
    return {
      width,
      height,
      breakpoint,
      isMobile: isNativeMobile(),
      isTablet: breakpoint === 'tablet',
      isDesktop: breakpoint === 'desktop',
      isWide: breakpoint === 'wide',
      isUltrawide: breakpoint === 'ultrawide',
      orientation: width > height ? 'landscape' : 'portrait',
      isMobileWeb: Platform.OS === 'web' && (window.matchMedia?.('(max-width: 768px)').matches ?? false),
    };
  } catch (error) {
    console.warn('getScreenInfo: Error processing screen info:', error);
    return FALLBACK;
  }
}

/** The size and layout of the window. Renders on every resize; prefer `useScreenFlag` for a single value. */
export function useResponsive(): ScreenInfo {
  const [info, setInfo] = useState(() => getScreenInfo(window.innerWidth, window.innerHeight));
  useEffect(() => {
    const update = () => setInfo(getScreenInfo(window.innerWidth, window.innerHeight));
    update();
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, []);
  return info;
}

/** A single value of the screen info; renders only when that value changes. */
export function useScreenFlag<Value extends string | number | boolean>(
  select: (info: ScreenInfo) => Value,
): Value {
  const [value, setValue] = useState(() => select(getScreenInfo(window.innerWidth, window.innerHeight)));
  useEffect(() => {
    const update = () => setValue(select(getScreenInfo(window.innerWidth, window.innerHeight)));
    update();
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, [select]);
  return value;
}

const hasPhoneLayout = ({ isMobile, isMobileWeb }: ScreenInfo): boolean => isMobile || isMobileWeb;

/** Whether to use the phone layout: on phones and in narrow browser windows. */
export const useIsPhone = (): boolean => useScreenFlag(hasPhoneLayout);
