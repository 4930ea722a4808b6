import { ControlGroup } from '@/design/controls/group';
import { Spinner } from '@/design/controls/loading';
import styles from './bilingual.module.css';
import type { OutreachBilingual } from './use-bilingual';

/** Switches between the original texts and their Chinese translation. */
export const OutreachBilingualSegments = ({ bilingual }: { bilingual: OutreachBilingual }) => {
  const { mode, loading, translatable, showSource, showTarget } = bilingual;
  return (
    <ControlGroup role="radiogroup" label="语言" className={styles.segments}>
      <button type="button" role="radio" aria-checked={mode === 'source'} onClick={showSource}>
        原文
      </button>
      <button
        type="button"
        role="radio"
        aria-checked={mode === 'target'}
        aria-label={loading ? '翻译中' : '译文'}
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
