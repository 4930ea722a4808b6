import type { ChatMessage } from '@/conversation/types';
import { formatCount } from '@/platform/format-count';
import { listOf, numberOf } from '@/platform/text-of';

export interface PointsDetail {
  title: string;
  points: number;
}
/** What an answer cost: nothing to say, nothing to pay, or a sum with its parts. */
export type PointsNote =
  | { kind: 'free' }
  | { kind: 'total'; total: string; details: readonly PointsDetail[] };

export function readPoints({ type, total_points, points_details }: ChatMessage): PointsNote | null {
  if (type !== 'SYSTEM' || total_points === undefined || total_points === null) return null;
  const details = listOf(points_details);
  if (details.length) {
    return { kind: 'total', total: formatCount(numberOf(total_points)), details };
  }
  // The stream writes the total as text, where "0" counts as a total too.
  return points_details && total_points !== 0 && total_points !== '' ? { kind: 'free' } : null;
}

export const signedPoints = (points: unknown): string => {
  const value = numberOf(points);
  return value > 0 ? `+${value}` : String(value);
};
