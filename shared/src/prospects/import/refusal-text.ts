import type { FailedResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** The service's own words, which name rows and limits; what did not work, where it has none for users. */
export const refusalText = ({ error }: FailedResult, otherwise: string): string =>
  error !== REFUSED && /[\u4e00-\u9fff]/.test(error) ? error.trim() : otherwise;
