import type { ChatMessage } from '@/conversation/types';
import { formatCount } from '@/platform/format-count';
import { listOrEmpty, numberOrZero } from '@/platform/read-value';

export interface PointsDetail {
  title: string;
  points: number;
}
/** The cost of an answer: free, or a total with its details. */
export type PointsNote =
  | { kind: 'free' }
  | { kind: 'total'; total: string; details: readonly PointsDetail[] };

export function readPoints({ type, total_points, points_details }: ChatMessage): PointsNote | null {
  if (type !== 'SYSTEM' || total_points === undefined || total_points === null) return null;
  const details = listOrEmpty(points_details);
  if (details.length) {
    return { kind: 'total', total: formatCount(numberOrZero(total_points)), details };
  }
  // Free if there is a total but no charge. Totals of a stream are strings, so "0" is a total; the number 0 is none.
  return points_details && total_points !== 0 && total_points !== '' ? { kind: 'free' } : null;
}

export const signedPoints = (points: unknown): string => {
  const value = numberOrZero(points);
  return value > 0 ? `+${value}` : String(value);
};
