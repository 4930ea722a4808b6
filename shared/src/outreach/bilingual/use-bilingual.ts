import { useEffect, useMemo, useRef, useState } from 'react';
import { showGlobalErrorNotice } from '@/design/theme';
import { translateOutreachTexts } from '../calls/translate';
import {
  bilingualCache,
  bilingualNeedsTranslation,
  hashBilingualTexts,
  cacheTranslations,
  resolveBilingualRows,
} from './translations';

export interface OutreachBilingual {
  /** The translation is selected, not the original. */
  isTranslated: boolean;
  /** One entry for each text, in the selected language. */
  rows: readonly string[];
  loading: boolean;
  translatable: boolean;
  showOriginal: () => void;
  /** Requests the translation at the first call. */
  showTranslation: () => void;
}
interface BilingualState {
  key: string;
  isTranslated: boolean;
  translations: readonly string[];
  loading: boolean;
}

const createSourceState = (key: string): BilingualState => ({
  key,
  isTranslated: false,
  translations: bilingualCache.get(key) ?? [],
  loading: false,
});

/**
 * Shows a group of texts, such as subject and body, in the original or in Chinese. New texts start in the original.
 */
export function useOutreachBilingual(texts: readonly string[]): OutreachBilingual {
  const key = hashBilingualTexts(texts);
  const [state, setState] = useState(() => createSourceState(key));
  const current = state.key === key ? state : createSourceState(key);
  if (current !== state) setState(current);

  /** Results for texts that are no longer shown are ignored. */
  const shownKey = useRef(key);
  const isPending = useRef(false);
  useEffect(() => {
    shownKey.current = key;
    isPending.current = false;
  }, [key]);

  const translate = async () => {
    if (isPending.current) return;
    isPending.current = true;
    setState({ ...current, loading: true });
    const response = await translateOutreachTexts(texts);
    if (shownKey.current !== key) return;
    isPending.current = false;
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: '翻译失败，请稍后重试' });
      return setState(createSourceState(key));
    }
    const { translations } = response.data;
    cacheTranslations(key, translations);
    setState({ key, isTranslated: true, translations, loading: false });
  };

  const { isTranslated, translations, loading } = current;
  const translatable = texts.some(bilingualNeedsTranslation);
  return {
    isTranslated,
    rows: useMemo(
      () => resolveBilingualRows(texts, translations, isTranslated),
      [texts, translations, isTranslated],
    ),
    loading,
    translatable,
    showOriginal: () => setState({ ...current, isTranslated: false }),
    showTranslation: () => {
      if (!translatable) return;
      const cached = bilingualCache.get(key);
      if (cached) setState({ ...current, isTranslated: true, translations: cached });
      else void translate();
    },
  };
}
