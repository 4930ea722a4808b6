import { useId } from 'react';
import { FISH_BODY, FISH_RIBS } from '../assets/drawings/fish.mjs';
import styles from './coins.module.css';

const Fish = () => (
  <g transform="translate(12 12) rotate(-14) scale(.64) translate(-12.300 -12)">
    <path d={FISH_BODY} fill="#B8620B" />
    <path d={FISH_RIBS} stroke="#FFDB74" strokeWidth="1.300" strokeLinecap="round" />
    <circle cx="6.900" cy="11.400" r="1.100" fill="#FFDB74" />
  </g>
);

/** The coin for 小鱼干 (points). */
export function PointsCoin({ size = 20 }: { size?: number }) {
  const id = useId();
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
      <defs>
        <linearGradient id={`${id}rim`} x1="7" y1="1" x2="17" y2="23" gradientUnits="userSpaceOnUse">
          <stop stopColor="#FFD968" />
          <stop offset="1" stopColor="#F2A21B" />
        </linearGradient>
      </defs>
      <circle cx="12" cy="12" r="11" fill={`url(#${id}rim)`} />
      <circle cx="12" cy="12" r="8.800" fill="#FFDB74" />
      <Fish />
    </svg>
  );
}

/** The coin for unlimited points, with a colourful rim and an animated reflection. */
export function UnlimitedCoin({ size = 20 }: { size?: number }) {
  const id = useId();
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
      <defs>
        <linearGradient id={`${id}rim`} x1="3" y1="3" x2="21" y2="21" gradientUnits="userSpaceOnUse">
          <stop stopColor="#40D2BF" />
          <stop offset=".5" stopColor="#78ADEE" />
          <stop offset="1" stopColor="#FC83BC" />
        </linearGradient>
        <clipPath id={`${id}face`}>
          <circle cx="12" cy="12" r="8.800" />
        </clipPath>
      </defs>
      <circle cx="12" cy="12" r="11" fill={`url(#${id}rim)`} />
      <circle cx="12" cy="12" r="8.800" fill="#FFDB74" />
      <Fish />
      <g clipPath={`url(#${id}face)`}>
        <path className={styles['light']} d="M-3 24L5 0H9L1 24Z" fill="#fff" fillOpacity=".75" />
      </g>
      <path
        d="M19.500 0Q20 3.500 23.500 4Q20 4.500 19.500 8Q19 4.500 15.500 4Q19 3.500 19.500 0Z"
        fill="#fff"
        stroke="#78ADEE"
        strokeWidth=".600"
      />
    </svg>
  );
}
