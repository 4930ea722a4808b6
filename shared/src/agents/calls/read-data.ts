import { readBody, type ApiResult } from '@/core/http';

/**
 * What agents and outreach answer stands under `data`. `find` checks it and may take more from beside it; by default
 * anything but nothing will do. `missing` tells the user that something else came.
 */
export const readData = <Data>(
  answer: ApiResult,
  missing?: string,
  find: (data: Data, body: Record<string, unknown>) => Data | undefined = (data) => data || undefined,
): ApiResult<Data> =>
  readBody(
    answer as ApiResult<{ data?: Data | null }>,
    (body) => (body.data === undefined || body.data === null ? undefined : find(body.data, { ...body })),
    missing,
  );
