import type { CSSProperties } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { Spinner } from '@/design/controls/loading';
import { classes } from '@/design/controls/style';
import { poolCardShadow } from './pool-card-shadow';
import styles from './bilingual.module.css';
import type { OutreachBilingual } from './use-bilingual';

const RAISED = { boxShadow: poolCardShadow('var(--c-bg-modal)', { blur: 1, spread: -1 }) };

interface OutreachBilingualSegmentsProps {
  bilingual: OutreachBilingual;
  compact?: boolean;
  style?: CSSProperties;
}

/** Switches between the original texts and their Chinese translation. */
export const OutreachBilingualSegments = (props: OutreachBilingualSegmentsProps) => {
  const { bilingual, compact = false, style } = props;
  const { mode, loading, translatable, showSource, showTarget } = bilingual;
  return (
    <ControlGroup
      role="radiogroup"
      label="语言"
      className={classes(styles.segments, compact && styles.compact)}
      style={style}
    >
      <button
        type="button"
        role="radio"
        aria-checked={mode === 'source'}
        style={mode === 'source' ? RAISED : undefined}
        onClick={showSource}
      >
        原文
      </button>
      <button
        type="button"
        role="radio"
        aria-checked={mode === 'target'}
        aria-label={loading ? '翻译中' : '译文'}
        style={mode === 'target' ? RAISED : undefined}
        disabled={!translatable || loading}
        onClick={showTarget}
      >
        {/* Hidden instead of removed, so that the button keeps its width. */}
        <span data-hidden={loading || undefined}>译文</span>
        {loading ? <Spinner size={13} /> : null}
      </button>
    </ControlGroup>
  );
};
