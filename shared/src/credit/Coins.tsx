import type { CSSProperties } from 'react';
import { PointsCoin } from '@/design/icons-product';
import styles from './coins.module.css';

/** A coin for each unit of `count`, at most three. */
export const Coins = ({ count, size = 20 }: { count: number; size?: number }) => (
  <span className={styles.coins} style={{ '--coin': `${size}px` } as CSSProperties}>
    {Array.from({ length: Math.min(3, count) }, (_, index) => (
      <PointsCoin key={index} size={size} />
    ))}
  </span>
);
