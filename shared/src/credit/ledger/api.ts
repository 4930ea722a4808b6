import { apiCall, readList, type ApiResult } from '@/core/http';
import { idOrText, listOf, record, text, type Reader } from '@/core/http/read-record';

/** Numbers that the service may send as text. */
export type Points = number | string | null | undefined;

export interface PointsDetail {
  title?: string | null;
  points: Points;
  /** The points before a discount. */
  original_points?: Points;
  /** 20 means background check. */
  biz_group?: Points;
}

/** One entry of the user's own ledger. */
export interface PointsFlow {
  /** The number for questions to support. If it is missing, the id identifies the entry. */
  flow_no?: string | null;
  id?: number | string | null;
  title?: string | null;
  /** Negative if points were spent. */
  total_points: Points;
  /** The points before a discount, if there was one. */
  original_total_points?: Points;
  created_at?: string | null;
  expire_at?: string | null;
  /** The individual charges. */
  points_details?: PointsDetail[] | null;
}

interface Body {
  data?: { items?: unknown } | null;
  total?: number;
}

const points = idOrText as Reader<NonNullable<Points>>;
const readFlows = listOf(
  record<PointsFlow>({
    id: idOrText,
    flow_no: text,
    title: text,
    total_points: points,
    original_total_points: points,
    created_at: text,
    expire_at: text,
    points_details: listOf(
      record<PointsDetail>({ title: text, points, original_points: points, biz_group: points }),
    ),
  }),
);

/** One page of the ledger, newest first. */
export const getPointsFlows = async (
  userId: string,
  page = 1,
  page_size = 20,
): Promise<ApiResult<{ items: PointsFlow[]; total: number }>> =>
  readList(
    await apiCall<Body>(`/users/${encodeURIComponent(userId)}/points/flows`, {}, { page, page_size }),
    // If there are no entries, the service may omit the list.
    ({ data, total = 0 }) => ({ items: readFlows(data && (data.items ?? [])), total }),
  );
