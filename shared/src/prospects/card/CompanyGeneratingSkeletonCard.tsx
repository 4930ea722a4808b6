import { Box, Mail, UserRound, type LucideIcon } from 'lucide-react';
import type { CSSProperties } from 'react';
import styles from './skeleton.module.css';

interface SkeletonBarProps {
  /** In px. */
  width: number;
  /** Delay of the first animation in ms. */
  delay?: number;
}

/** Placeholder of a text, animated by CSS only. */
function SkeletonBar({ width, delay = 0 }: SkeletonBarProps) {
  const highlightWidth = Math.max(24, 0.4 * width);
  const sizes: CSSProperties & Record<`--${string}`, string> = {
    '--bar': `${width}px`,
    '--light': `${highlightWidth}px`,
    '--delay': `${delay}ms`,
  };
  return <i className={styles.bar} style={sizes} />;
}

const Fact = ({ Icon, size = 16, ...bar }: SkeletonBarProps & { Icon?: LucideIcon; size?: number }) => (
  <span className={styles.fact}>
    {Icon ? <Icon size={size} strokeWidth={1.5} /> : null}
    <SkeletonBar {...bar} />
  </span>
);

/** Placeholder in a list while an answer is still finding companies. */
export const CompanyGeneratingSkeletonCard = () => (
  <div className={styles.card} aria-hidden>
    <div className={styles.line}>
      <Fact width={172} />
      <Fact width={130} delay={100} />
      <SkeletonBar width={70} delay={200} />
    </div>
    <div className={styles.line}>
      <Fact Icon={Box} width={136} delay={150} />
      <Fact Icon={UserRound} width={81} delay={250} />
      <Fact width={102} delay={300} />
      <Fact Icon={Mail} size={13} width={27} delay={350} />
    </div>
  </div>
);
