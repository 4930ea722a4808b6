import { ControlGroup } from '@/design/controls/group';
import { Spinner } from '@/design/controls/loading';
import styles from './bilingual.module.css';
import type { OutreachBilingual } from './use-bilingual';

/** Switches between the original texts and their Chinese translation. */
export const OutreachBilingualSegments = ({ bilingual }: { bilingual: OutreachBilingual }) => {
  const { isTranslated, loading, translatable, showOriginal, showTranslation } = bilingual;
  return (
    <ControlGroup role="radiogroup" label="语言" className={styles.segments}>
      <button type="button" role="radio" aria-checked={!isTranslated} onClick={showOriginal}>
        原文
      </button>
      <button
        type="button"
        role="radio"
        aria-checked={isTranslated}
        aria-label={loading ? '翻译中' : '译文'}
        disabled={!translatable || loading}
        onClick={showTranslation}
      >
        {/* Hidden instead of removed, so that the button keeps its width. */}
        <span data-hidden={loading || undefined}>译文</span>
        {loading ? <Spinner size={13} /> : null}
      </button>
    </ControlGroup>
  );
};
