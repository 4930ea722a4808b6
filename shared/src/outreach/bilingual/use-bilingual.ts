import { useEffect, useMemo, useRef, useState } from 'react';
import { showGlobalErrorNotice } from '@/design/theme';
import { translateOutreachTexts } from '../calls/translate';
import {
  bilingualCache,
  bilingualNeedsTranslation,
  hashBilingualTexts,
  rememberTranslations,
  resolveBilingualRows,
  type BilingualMode,
} from './translations';

export interface OutreachBilingual {
  mode: BilingualMode;
  /** One for each text, in the language that is shown. */
  rows: readonly string[];
  loading: boolean;
  translatable: boolean;
  showSource: () => void;
  /** Has the texts translated the first time that somebody asks. */
  showTarget: () => void;
  reset: () => void;
}
interface Shown {
  key: string;
  mode: BilingualMode;
  translations: readonly string[];
  loading: boolean;
}

const inSource = (key: string): Shown => ({
  key,
  mode: 'source',
  translations: bilingualCache.get(key) ?? [],
  loading: false,
});

/** Texts that belong together, such as subject and body, as they are or in Chinese. Other texts begin as they are. */
export function useOutreachBilingual(texts: readonly string[]): OutreachBilingual {
  const key = hashBilingualTexts(texts);
  const [state, setState] = useState(() => inSource(key));
  const shown = state.key === key ? state : inSource(key);
  if (shown !== state) setState(shown);

  /** The texts in view; they outlive the block, whose answer still counts for the others. */
  const current = useRef(key);
  const asked = useRef<string | null>(null);
  useEffect(() => {
    current.current = key;
    asked.current = null;
  }, [key]);

  const translate = async () => {
    if (asked.current === key) return;
    asked.current = key;
    setState({ ...shown, loading: true });
    const answer = await translateOutreachTexts([...texts], 'zh');
    if (current.current !== key) return;
    asked.current = null;
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: '翻译失败，请稍后重试' });
      return setState(inSource(key));
    }
    const { translations } = answer.data;
    rememberTranslations(key, translations);
    setState({ key, mode: 'target', translations, loading: false });
  };

  const { mode, translations, loading } = shown;
  const translatable = texts.some(bilingualNeedsTranslation);
  return {
    mode,
    rows: useMemo(() => resolveBilingualRows(texts, translations, mode), [texts, translations, mode]),
    loading,
    translatable,
    showSource: () => setState({ ...shown, mode: 'source' }),
    showTarget: () => {
      if (!translatable) return;
      const known = bilingualCache.get(key);
      if (known) setState({ ...shown, mode: 'target', translations: known });
      else void translate();
    },
    reset: () => setState(inSource(key)),
  };
}
