import type { CSSProperties } from 'react';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './urge.module.css';

/** Left, top, size, angle and opacity. */
const SUCCESS_PUFFS = [
  [54.27, 2.27, 14.98, -22.17, 0.5],
  [-5.29, -5.26, 19.76, -131.77, 1],
  [-9.07, 39.93, 14.98, 162.21, 0.5],
  [54.83, 40.65, 24.42, 23.34, 1],
] as const;
const FLIPPED = '1 -1';
/** Left, top, size, angle, font size and scale. */
const WORKING_SWEAT_DROPS = [
  [48, 5.77, 30.88, -37.99, 22, '1'],
  [0.67, -4.33, 17.57, -107.53, 14, FLIPPED],
  [-8.75, 32.25, 18.58, -155.2, 14, FLIPPED],
] as const;

const buildStyle = (left: number, top: number, size: number, angle: number): CSSProperties => ({
  left,
  top,
  width: size,
  height: size,
  rotate: `${angle}deg`,
});

/** A developer at work; works harder after the user has urged. */
export const DeveloperPicture = ({ isUrged }: { isUrged: boolean }) => (
  <div className={styles.developer} aria-hidden>
    {isUrged ? (
      <>
        <img src={getLocalImageSource('outreach/urge-hacker.png').uri} width={40} height={40} alt="" />
        {SUCCESS_PUFFS.map(([left, top, size, angle, opacity]) => (
          <img
            key={angle}
            src={getLocalImageSource('outreach/urge-puff.png').uri}
            style={{ ...buildStyle(left, top, size, angle), opacity }}
            alt=""
          />
        ))}
      </>
    ) : (
      <>
        <span>🧑🏻‍💻</span>
        {WORKING_SWEAT_DROPS.map(([left, top, size, angle, fontSize, scale]) => (
          <i key={angle} style={{ ...buildStyle(left, top, size, angle), fontSize, scale }}>
            💦
          </i>
        ))}
      </>
    )}
  </div>
);
