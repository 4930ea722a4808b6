import { readData } from '@/agents/calls/read-data';
import { sendChange, type ApiResult } from '@/core/http';

const FAILED = '翻译失败，请稍后重试';

/** Translates the texts; the result has the same order. */
export const translateOutreachTexts = async (
  texts: readonly string[],
  target_lang = 'zh',
): Promise<ApiResult<{ translations: string[] }>> =>
  readData<{ translations: string[] }>(
    await sendChange('POST', '/outreach/translate', { texts, target_lang }, 'bestEffort'),
    FAILED,
    ({ translations }) =>
      Array.isArray(translations) && translations.length === texts.length
        ? { translations: translations.map((text: unknown) => (typeof text === 'string' ? text : '')) }
        : undefined,
  );
